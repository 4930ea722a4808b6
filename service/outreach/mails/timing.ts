import { DAY } from '../../core';
import type { SentMail } from '../records';

export const daysBetween = (from: string, to: string): number => (Date.parse(to) - Date.parse(from)) / DAY;

const round = (value: number) => Math.round(value * 10) / 10;
function median(values: number[]): number | null {
  const middle = values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)];
  return middle === undefined ? null : round(middle);
}
const change = (now: number | null, before: number | null) =>
  now === null || before === null ? null : round(now - before);

/** Days until the first opening, and until the first reply, of each mail. */
const opens = (mails: readonly SentMail[]) =>
  mails.flatMap(({ sent_at, opened_at: [at] }) => (at ? [daysBetween(sent_at, at)] : []));
const replies = (mails: readonly SentMail[]) =>
  mails.flatMap(({ sent_at, replies: [first] }) => (first ? [daysBetween(sent_at, first.at)] : []));

const SPANS: [label: string, from: number, to: number][] = [
  ['0–1', 0, 1],
  ['1–3', 1, 3],
  ['3–7', 3, 7],
  ['7+', 7, Infinity],
];
const countWithin = (values: number[], from: number, to: number) =>
  values.filter((value) => value >= from && value < to).length;

export function timing(sent: readonly SentMail[], previous: readonly SentMail[]) {
  const [open, reply] = [median(opens(sent)), median(replies(sent))];
  return {
    open_median_days: open,
    reply_median_days: reply,
    open_delta_days: change(open, median(opens(previous))),
    reply_delta_days: change(reply, median(replies(previous))),
    buckets: SPANS.map(([label, from, to]) => ({
      label,
      open: countWithin(opens(sent), from, to),
      reply: countWithin(replies(sent), from, to),
    })),
  };
}
