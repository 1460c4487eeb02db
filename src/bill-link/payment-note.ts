/** Begins a bill's note whose vendor has left bank details for Direct ACH. */
export const BANK_DETAILS = 'Payment (Direct ACH):';

export const asksForDirectAch = ({ notes }: { notes?: string | null }) =>
  Boolean(notes?.trimStart().startsWith(BANK_DETAILS));
