import { sizeInUnits } from '@/design/values/file-size';

/** Validates files for the import. */

const PROSPECT_IMPORT_ALLOWED_EXTENSIONS: readonly string[] = ['xlsx', 'xlsm', 'csv', 'tsv', 'json'];
const FORMATS = PROSPECT_IMPORT_ALLOWED_EXTENSIONS.join('、');
export const PROSPECT_IMPORT_ACCEPT = PROSPECT_IMPORT_ALLOWED_EXTENSIONS.map(
  (extension) => `.${extension}`,
).join(',');
export const PROSPECT_IMPORT_MAX_FILES = 50;
const MAX_TOTAL_MB = 64;
const PROSPECT_IMPORT_MAX_TOTAL_BYTES = MAX_TOTAL_MB * 1024 * 1024;
/** Shown above the file selection. */
export const PROSPECT_IMPORT_HINT = `支持 ${FORMATS}，最多 ${PROSPECT_IMPORT_MAX_FILES} 个文件，合计不超过 ${MAX_TOTAL_MB} MB`;
const TOO_MANY = `最多上传 ${PROSPECT_IMPORT_MAX_FILES} 个文件`;

const getProspectImportFileExtension = (name: string): string =>
  /\.([^.]*)$/.exec(name.trim().toLowerCase())?.[1] ?? '';
const isSupportedProspectImportFile = ({ name }: File): boolean =>
  PROSPECT_IMPORT_ALLOWED_EXTENSIONS.includes(getProspectImportFileExtension(name));
const isSameFile = (a: File, b: File): boolean =>
  a.name === b.name && a.size === b.size && a.lastModified === b.lastModified;

export const totalSizeOf = (files: readonly File[]): number =>
  files.reduce((total, { size }) => total + size, 0);

/** Returns why the files cannot be imported, or undefined. */
export function validateProspectImportFiles(files: readonly File[]): string | undefined {
  if (!files.length) return '请选择要导入的文件';
  if (files.length > PROSPECT_IMPORT_MAX_FILES) return TOO_MANY;
  if (!files.every(isSupportedProspectImportFile)) return `仅支持 ${FORMATS} 文件`;
  if (files.some(({ size }) => size === 0)) return '文件内容不能为空';
  if (totalSizeOf(files) > PROSPECT_IMPORT_MAX_TOTAL_BYTES)
    return `单次上传文件总大小不能超过 ${MAX_TOTAL_MB} MB`;
  return undefined;
}

export interface ChosenFiles {
  files: readonly File[];
  message: string | undefined;
}

/** Adds files without duplicates. */
function mergeProspectImportFiles(selected: readonly File[], added: readonly File[]): File[] {
  const all = [...selected];
  for (const file of added) if (!all.some((other) => isSameFile(other, file))) all.push(file);
  return all;
}

/** Adds picked files to the selection, up to the maximum. */
export function addImportFiles(selected: readonly File[], picked: readonly File[]): ChosenFiles {
  const supported = picked.filter(isSupportedProspectImportFile);
  const all = mergeProspectImportFiles(selected, supported);
  const files = all.slice(0, PROSPECT_IMPORT_MAX_FILES);
  if (supported.length < picked.length) return { files, message: `已忽略不支持的文件，仅支持 ${FORMATS}` };
  return { files, message: all.length > files.length ? TOO_MANY : validateProspectImportFiles(files) };
}

export const formatProspectImportFileSize = (bytes: number): string => sizeInUnits(bytes, [1, 1]);
