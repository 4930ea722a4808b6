export interface FileRecord {
  id: number;
  user_id: string;
  /** Path in the bucket "files". */
  key: string;
  source: 'report' | 'attachment' | 'other';
  chat_id: number;
  chat_name: string;
  favorite_item_id: number | null;
  meta: { file_name: string; mime_type: string; size: number; tendata_id?: number };
  created_at: string;
}

/** Bucket and path of the content. The key of an upload includes its bucket. */
export const placeOf = ({ key, source }: Pick<FileRecord, 'key' | 'source'>): string =>
  source === 'attachment' ? key : `files/${key}`;
