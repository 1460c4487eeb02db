/** What every picker of a contract file offers. */
export const CONTRACT_FILE_ACCEPT =
  '.pdf,.txt,.docx,.xlsx,.xls,application/pdf,text/plain,application/vnd.openxmlformats-officedocument.wordprocessingml.document,application/vnd.openxmlformats-officedocument.spreadsheetml.sheet,application/vnd.ms-excel';

/**
 * Goes by the ending alone, in any letter case, and gives null when it is accepted: `A.XLSX`
 * passes, `scan.pdf.zip` gets the message.
 */
export const contractFileTypeError = ({ name }: Pick<File, 'name'>) =>
  /\.(?:pdf|txt|docx|xlsx?)$/i.test(name) ? null : 'Upload a PDF, a Word (.docx), a text file, or an Excel file.';
