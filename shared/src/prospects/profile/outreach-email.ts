import { isRecord } from '@/platform/is-record';
import { readAdditionalInfo } from '../rules/ai-analysis';

/** The mail that a chat drafted for a company, and its translation; at least one is set. */
export interface CompanyOutreachEmail {
  body?: string;
  body_zh?: string;
}
export type OutreachLang = 'original' | 'zh';

export const normalizeOutreachBody = (body: unknown): string | undefined =>
  typeof body === 'string' ? body.trim() || undefined : undefined;

export function parseOutreachEmailFromAdditionalInfo(raw: unknown): CompanyOutreachEmail | null {
  const mail = readAdditionalInfo(raw)['outreach_email'];
  if (!isRecord(mail)) return null;
  const body = normalizeOutreachBody(mail['body']);
  const body_zh = normalizeOutreachBody(mail['body_zh']);
  return body || body_zh ? { body, body_zh } : null;
}

export const resolveDefaultLang = (body: string | undefined, body_zh: string | undefined): OutreachLang =>
  !body && body_zh ? 'zh' : 'original';
