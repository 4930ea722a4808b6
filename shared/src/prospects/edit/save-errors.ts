import type { ProspectFieldErrors } from '../data/calls/field-errors';
import type { EditErrors } from './check';

export const CHECK_MARKED_FIELDS = '有字段没填对，检查标红的地方再保存';
export const CHANGED_ELSEWHERE = '有内容刚在别处改过，请看过标红的地方再保存';

/** Describes why a company was not saved. Status 0: no response. */
export function companyEditErrorText(status: number, namesFields: boolean, error?: string): string {
  if (status === 404) return '这条潜客不存在或没有权限编辑';
  if (namesFields) return CHECK_MARKED_FIELDS;
  if (status === 400) return '保存没通过校验，检查一下填写的内容';
  if (status === 0) return '网络不太好，这次没保存，再试一次';
  return error || '保存失败，请稍后重试';
}

/** Form fields with another name than at the service. */
const FORM_FIELDS: Readonly<Record<string, string>> = {
  website_url: 'website',
  key_contact: 'contacts',
};
export const formErrors = (errors: ProspectFieldErrors | undefined): EditErrors =>
  Object.fromEntries(
    Object.entries(errors ?? {}).map(([field, message]) => [FORM_FIELDS[field] ?? field, message]),
  );
