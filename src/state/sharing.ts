export type Visibility = 'public' | 'private';

/** One person who may open a private record. */
export type AccessGrant = { userId: string; name: string; role: string; owner?: boolean };

/** What every record has that can be shared. */
export type Shareable = {
  visibility?: Visibility;
  /** The owner's name, "—" for none. */
  owner?: string;
  ownerUserId?: string;
  access?: AccessGrant[];
};
