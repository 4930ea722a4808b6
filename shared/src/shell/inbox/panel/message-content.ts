/*
 * Turns the loosely typed payload and text of an inbox message into values that a card can show.
 * Each parser reads one payload key, drops entries of the wrong shape and falls back to an empty
 * list or string, so callers need no checks of their own. resolveCardBody builds on
 * parseCompanyName to cut a repeated heading.
 */
import { isRecord } from '@/platform/is-record';
import { textOrEmpty } from '@/platform/read-value';
import type { InboxMessage } from '../api';

interface MessageFigure {
  key: string;
  label: string;
  value: number;
  unit: string;
}
interface MessagePoint {
  title: string;
  content: string;
}

const trimmed = (value: unknown): string => textOrEmpty(value).trim();
const records = (list: unknown) => (Array.isArray(list) ? list.filter(isRecord) : []);

/** The figures of a message. Skips those without a label or a valid number. */
export const parseOverview = ({ payload }: InboxMessage): MessageFigure[] =>
  records(payload?.['overview'])
    .map(({ key, label, value, unit }) => ({
      key: textOrEmpty(key) || trimmed(label),
      label: trimmed(label),
      value: trimmed(value) ? Number(value) : Number.NaN,
      unit: textOrEmpty(unit),
    }))
    .filter(({ label, value }) => label && Number.isFinite(value));

/**
 * A point without a title stays, with an empty title; one without content is dropped.
 */
export const parseBullets = ({ payload }: InboxMessage): MessagePoint[] =>
  records(payload?.['bullets'])
    .map(({ title, content }) => ({ title: trimmed(title), content: trimmed(content) }))
    .filter(({ content }) => content);

export function parseCompanyName({ payload }: InboxMessage): string {
  const company = payload?.['company'];
  return isRecord(company) ? trimmed(company['name']) : '';
}

/** The text without the company name at its start, which the card shows above it. */
export function resolveCardBody(message: InboxMessage): string {
  const text = (message.body || message.description || '').trim();
  const company = parseCompanyName(message);
  // An empty company must stop here, or a text that merely starts with a colon would lose it.
  const repeatsCompany = company && [`${company}：`, `${company}:`].some((start) => text.startsWith(start));
  // Either colon is one character long: with company "ABC", "ABC: new order" is cut at 4 and
  // trimmed to "new order".
  return repeatsCompany ? text.slice(company.length + 1).trim() : text;
}
