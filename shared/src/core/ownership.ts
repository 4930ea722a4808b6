export type UserId = string | number | null | undefined;

export const isMissingId = (id: UserId): boolean => id === null || id === undefined || id === '';
/** Compares ids as text, since the service sends the same id as a number or as a text. */
export const sameId = (a: UserId, b: UserId): boolean =>
  !isMissingId(a) && !isMissingId(b) && String(a) === String(b);

/**
 * Whether a record belongs to another user. Administrators can see such records, but many actions are
 * reserved for the owner. Records without a user belong to no other user.
 */
export const belongsToAnother = (record: { user_id?: UserId } | undefined, userId: UserId): boolean =>
  !isMissingId(record?.user_id) && !isMissingId(userId) && !sameId(record?.user_id, userId);
