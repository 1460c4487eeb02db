/** Reads a text file. What is not UTF-8 comes from Windows, whose programs save plain texts in an encoding of their own. */
export async function textIn(file: Blob): Promise<string> {
  const bytes = await file.arrayBuffer();
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes);
  } catch {
    return new TextDecoder('windows-1252').decode(bytes);
  }
}
