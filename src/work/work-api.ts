import { apiGet, apiPost, apiPostFile, type TokenGetter } from '../lib/requests/api';
import { holds } from '../lib/requests/holds';
import { apiChange, apiCreate, apiRemove } from '../lib/requests/writes';
import { accessSaver } from '../records/sharing/access-api';
import { type ApiWork, type FullWork, listWorks, type StageRecords, workOf } from './work-list';

/** The fields of a work that a request can set. */
export type WorkBody = Partial<
  StageRecords &
    Pick<
      FullWork,
      | 'name'
      | 'company_id'
      | 'type'
      | 'stage'
      | 'value'
      | 'next_action'
      | 'attention'
      | 'due_date'
      | 'start_date'
      | 'skipped_stages'
      | 'fulfillment_steps'
      | 'payment'
      | 'ask_for_approval'
    > & { company_ids: number[]; owner_user_id: number }
>;

export type WorkCreateBody = WorkBody & Pick<FullWork, 'name'>;

export const getWork = async (id: number, getToken: TokenGetter) =>
  workOf(await apiGet<ApiWork>(`/works/${id}`, getToken));
export const createWork = (body: WorkCreateBody, getToken: TokenGetter) =>
  apiCreate('/works', body, getToken, {
    read: () => listWorks(getToken),
    isLike: (row) => holds(row, { name: body.name, company_id: body.company_id ?? undefined }),
    // The server completes the records of the stages and the plan.
    shows: { type: body.type, stage: body.stage, value: body.value, due_date: body.due_date },
  });
/** Changes only the fields that it is given. */
export const patchWork = (id: number, body: WorkBody, getToken: TokenGetter) =>
  apiChange('PATCH', `/works/${id}`, body, getToken, {
    read: () => getWork(id, getToken),
    isDone: (row) => holds({ ...row, company_ids: row.companies?.map((company) => company.id) }, body),
  });
export const deleteWork = (id: number, getToken: TokenGetter) => apiRemove(`/works/${id}`, getToken);
export const putWorkAccess = accessSaver('/works');

/** Extracts a work's fields from a text. The intake screens supply the result type. */
export const extractWorkText = <Found>(text: string, getToken: TokenGetter, language?: string) =>
  apiPost<Found>('/works/extract', { text, language }, getToken);
export const extractWorkFile = <Found>(file: File, getToken: TokenGetter, language?: string) =>
  apiPostFile<Found>('/works/extract-file', file, getToken, { language });
