/*
 * Makes the API calls for employee records, file extraction, onboarding runs and activity. Answers
 * that hold employees pass through employeeOf before callers see them, while extraction and
 * activity answers skip that step. Creating and changing also give the write helpers a way to read
 * the stored state.
 */
import { apiGet, apiPost, apiPostFile, type TokenGetter } from '../lib/requests/api';
import { holds } from '../lib/requests/holds';
import { apiChange, apiCreate, apiRemove } from '../lib/requests/writes';
import { type EmployeeAnswer, type EmployeeForm, employeeOf } from './employee';

/** What the server has read from an offer letter or a resume. */
export type EmployeeExtraction = { summary?: string[] | null } & {
  /**
   * The manager comes as a name, not as the id that the form stores; withExtraction looks the name
   * up among the manager choices.
   */
  [Field in Exclude<keyof EmployeeForm, 'manager_employee_id'> | 'manager_name']?: string | null;
};

export type EmployeeActivityEntry = {
  id: number;
  label: string | null;
  detail: string | null;
  actor: string | null;
  created_at: string | null;
};

export const listEmployees = async (getToken: TokenGetter) =>
  (await apiGet<EmployeeAnswer[]>('/employees', getToken)).map(employeeOf);
export const getEmployee = async (id: number, getToken: TokenGetter) =>
  employeeOf(await apiGet<EmployeeAnswer>(`/employees/${id}`, getToken));
export const createEmployee = async (body: EmployeeForm, getToken: TokenGetter) =>
  employeeOf(
    await apiCreate('/employees', body, getToken, {
      read: () => listEmployees(getToken),
      // Only the two names are compared, so two people with the same name look alike here whatever
      // their other fields hold.
      isLike: (row) => holds(row, { first_name: body.first_name, last_name: body.last_name }),
    }),
  );
export async function patchEmployee(id: number, body: Partial<EmployeeForm>, getToken: TokenGetter) {
  // Used twice: apiChange receives it, and it fetches the employee when the answer to the change
  // is empty.
  const read = () => getEmployee(id, getToken);
  const answer = await apiChange<EmployeeAnswer | undefined>('PATCH', `/employees/${id}`, body, getToken, { read });
  // The API may store the change without showing the employee.
  return answer ? employeeOf(answer) : read();
}
export const deleteEmployee = (id: number, getToken: TokenGetter) => apiRemove(`/employees/${id}`, getToken);

export const extractEmployeeFile = (file: File, getToken: TokenGetter) =>
  apiPostFile<EmployeeExtraction>('/employees/extract-file', file, getToken);
export const startOnboardingRun = (employee_id: number, getToken: TokenGetter) =>
  apiPost('/onboarding/runs', { employee_id }, getToken);
export const listEmployeeActivity = (id: number, getToken: TokenGetter) =>
  apiGet<EmployeeActivityEntry[]>(`/employees/${id}/activity`, getToken);
