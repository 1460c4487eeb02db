/** The kinds of file that the server can read lines from, for a file input's `accept`. */
export const READABLE_BILL_FILES =
  '.pdf,.docx,.png,.jpg,.jpeg,.xlsx,.xls,application/pdf,application/vnd.openxmlformats-officedocument.wordprocessingml.document,image/png,image/jpeg';
export const MAX_BILL_FILES = 8;
