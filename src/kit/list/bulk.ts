export type BulkResult = {
  updated: number;
  /** The ids whose change failed. */
  failed: string[];
  /** The messages of the first few failures. */
  errors: string[];
};

const KEPT_ERRORS = 3;

/** Applies a change to each id in turn. A failure does not stop the rest. */
export async function applyToEach(ids: readonly string[], apply: (id: string) => unknown): Promise<BulkResult> {
  const result: BulkResult = { updated: 0, failed: [], errors: [] };
  for (const id of ids) {
    try {
      await apply(id);
      result.updated++;
    } catch (error) {
      result.failed.push(id);
      const why = (error instanceof Error && error.message) || 'Could not update';
      if (result.errors.length < KEPT_ERRORS) result.errors.push(why);
    }
  }
  return result;
}

export const bulkResultMessage = ({ updated, failed, errors }: BulkResult) =>
  [`Updated ${updated}.`, failed.length > 0 && `Skipped ${failed.length}.`, errors[0]].filter(Boolean).join(' ');
