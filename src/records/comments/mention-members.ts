import { createContext } from 'react';

/** A person who can be mentioned in a comment. */
export type MentionMember = { id: string; name: string; email: string };

/** The people that comment fields suggest after an "@". */
export const MentionMembersContext = createContext<MentionMember[]>([]);
