import { createContext } from 'react';

/** Somebody who can be named in a comment. */
export type MentionMember = { id: string; name: string; email: string };

/** Whom the comment boxes of this page offer after an "@". */
export const MentionMembersContext = createContext<MentionMember[]>([]);
