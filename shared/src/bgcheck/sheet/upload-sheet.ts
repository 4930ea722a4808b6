import type { ApiResult } from '@/core/http';
import { uploadBackgroundCheckSheet } from '../api';
import type { BackgroundCheckSheetUpload } from '../types';

export const SHEET_FILE_MAX_MB = 10;
const SHEET_FILE_MAX_BYTES = SHEET_FILE_MAX_MB * 1024 * 1024;
const SHEET_TYPES: readonly string[] = [
  'text/csv',
  'text/tab-separated-values',
  'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  'application/vnd.ms-excel',
];

export const isSheetFileName = (name: string): boolean => /\.(?:xlsx?|csv|tsv)$/i.test(name.trim());
const isSheetMimeType = (type: string): boolean => SHEET_TYPES.includes(type);

/** The reason why a file cannot be uploaded; null if it can. */
export function sheetFileRejection({ name, type, size }: Pick<File, 'name' | 'type' | 'size'>) {
  if (!isSheetFileName(name) && !isSheetMimeType(type)) return '仅支持 XLSX / XLS / CSV / TSV 文件';
  if (size > SHEET_FILE_MAX_BYTES) return `文件不能超过 ${SHEET_FILE_MAX_MB}MB`;
  return size ? null : '文件内容为空';
}

export function uploadBackgroundCheckSheetFile(file: File): Promise<ApiResult<BackgroundCheckSheetUpload>> {
  const error = sheetFileRejection(file);
  return error ? Promise.resolve({ error, status: 400 }) : uploadBackgroundCheckSheet(file);
}
