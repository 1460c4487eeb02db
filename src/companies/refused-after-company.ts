import { isolate } from '../lib/formats/names';
import { describeApiError } from '../lib/requests/api-error';

/**
 * The error of a record that was refused after a company had been created for it. Without the second sentence, a person
 * who corrects the company's name would create a second company.
 */
export const refusedAfterCompany = (failure: unknown, name: string) =>
  new Error(
    `${describeApiError(failure).replace(/\.$/, '')}. The company ${isolate(name)} was created all the same. Keep its name here, and correct it on the company's page.`,
  );
