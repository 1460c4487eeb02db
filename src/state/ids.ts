/** The workspace id of a server record: "live-" and its number. Sample and local records have other ids. */
export const liveId = (id: number) => `live-${id}`;
/** Matches digits only, because contact ids also start with "live-" but are not followed by a plain number. */
export const isLiveId = (id: string) => /^live-\d+$/.test(id);
export const liveNumber = (id: string) => Number(id.slice('live-'.length));
export const liveNumberOrNull = (id: string) => (isLiveId(id) ? liveNumber(id) : null);
/** The id of a linked record, empty for none. */
export const linkedId = (id: number | null | undefined) => (id == null ? '' : liveId(id));

export const liveContactId = (id: number) => `live-c-${id}`;
export const isLiveContactId = (id: string) => /^live-c-\d+$/.test(id);
export const liveContactNumber = (id: string) => Number(id.slice('live-c-'.length));

/** The id of an open bill request in the bills list. */
export const pendingId = (id: number) => `pending-${id}`;
export const isPendingId = (id: string) => /^pending-\d+$/.test(id);
export const pendingNumber = (id: string) => Number(id.slice('pending-'.length));

/** The id of a record that is made on this device, such as "co-mj3k2f0a-x81c". */
export const makeId = (prefix: string) =>
  `${prefix}-${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 6)}`;
