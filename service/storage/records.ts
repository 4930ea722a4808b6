export interface StoredObject {
  /** Bucket and path, "avatars/users/u-1/avatar.png". */
  key: string;
  content: Uint8Array;
  type: string;
}
