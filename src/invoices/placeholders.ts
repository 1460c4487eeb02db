/** Replaces each `{{name}}` for which `values` has an entry, even an empty one. Other placeholders stay as written. */
export const fillPlaceholders = (text: string | null | undefined, values: Readonly<Record<string, string>>) =>
  (text ?? '').replace(/\{\{\s*(\w+)\s*\}\}/g, (written, name: string) =>
    Object.hasOwn(values, name) ? (values[name] ?? '') : written,
  );
