import { screen } from '@testing-library/react';
import type { Editor } from '@tiptap/core';
import { MAIL_KEYS, type Mail } from './planned-mails';

/** The mail's row on the board. */
export const rowOf = (key: Mail) => screen.queryByTitle(key)?.closest<HTMLElement>('section') ?? null;
/** The fields of an open mail. */
export const subjectOf = (key: Mail) =>
  rowOf(key)?.querySelector<HTMLInputElement>('[aria-label="邮件主题"]') ?? null;
export const editorOf = (key: Mail) =>
  (rowOf(key)?.querySelector('.ProseMirror') as unknown as { editor?: Editor } | null)?.editor;

const findCards = () => screen.queryAllByRole('article', { hidden: true });
export const isBoardShown = () => findCards().length > 0;
/** A company's card, also behind a dialog. */
export const findCard = (companyName: string) => findCards().find((card) => card.ariaLabel === companyName);

export const versionIn = (text: string) => /v\d+/.exec(text)?.[0] ?? '';
/** What the user can read about a mail: its text, or in its collapsed row the version that the rationale names. */
export type Shown = { subject: string; body: string } | { version: string };
export type ShownMails = Partial<Record<Mail, Shown>>;

function readMail(key: Mail): Shown | undefined {
  const row = rowOf(key);
  if (!row) return undefined;
  const subject = subjectOf(key);
  return subject
    ? { subject: subject.value.trim(), body: editorOf(key)?.getText().trim() ?? '' }
    : { version: versionIn(row.textContent ?? '') };
}
export const readMails = (): ShownMails =>
  Object.fromEntries(
    MAIL_KEYS.flatMap((key) => {
      const shown = readMail(key);
      return shown ? [[key, shown]] : [];
    }),
  );
