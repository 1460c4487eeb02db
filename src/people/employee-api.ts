import { apiGet, apiPost, apiPostFile, type TokenGetter } from '../lib/requests/api';
import { holds } from '../lib/requests/holds';
import { apiChange, apiCreate, apiRemove } from '../lib/requests/writes';
import type { Employee, EmployeeForm } from './employee';

/** What the server has read from an offer letter or a resume. */
export type EmployeeExtraction = { summary?: string[] } & {
  [Field in Exclude<keyof EmployeeForm, 'manager_employee_id'> | 'manager_name']?: string | null;
};

export type EmployeeActivityEntry = {
  id: number;
  label: string;
  detail: string | null;
  actor: string;
  created_at: string;
};

export const listEmployees = (getToken: TokenGetter) => apiGet<Employee[]>('/employees', getToken);
export const getEmployee = (id: number, getToken: TokenGetter) => apiGet<Employee>(`/employees/${id}`, getToken);
export const createEmployee = (body: EmployeeForm, getToken: TokenGetter) =>
  apiCreate('/employees', body, getToken, {
    read: () => listEmployees(getToken),
    isLike: (row) => holds(row, { first_name: body.first_name, last_name: body.last_name }),
  });
export const patchEmployee = (id: number, body: Partial<EmployeeForm>, getToken: TokenGetter) =>
  apiChange('PATCH', `/employees/${id}`, body, getToken, { read: () => getEmployee(id, getToken) });
export const deleteEmployee = (id: number, getToken: TokenGetter) => apiRemove(`/employees/${id}`, getToken);

export const extractEmployeeFile = (file: File, getToken: TokenGetter) =>
  apiPostFile<EmployeeExtraction>('/employees/extract-file', file, getToken);
export const startOnboardingRun = (employee_id: number, getToken: TokenGetter) =>
  apiPost('/onboarding/runs', { employee_id }, getToken);
export const listEmployeeActivity = (id: number, getToken: TokenGetter) =>
  apiGet<EmployeeActivityEntry[]>(`/employees/${id}/activity`, getToken);
