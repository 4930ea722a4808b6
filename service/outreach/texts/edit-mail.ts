import { paragraphsToHtml, type MailDraft } from './mail-parts';
import { plainText } from './plain-text';
import { inTone, sentencesIn, type Tone } from './sentences';

interface Change {
  /** How a user may ask for it; shown when a request is not understood. */
  example: string;
  /** Its groups are passed to `apply`. */
  words: RegExp;
  apply: (mail: MailDraft, ...groups: string[]) => MailDraft;
}

const PARAGRAPH = /<p\b[^>]*>.*?<\/p>/gs;
/** Changes the subject and each paragraph. Paragraphs that stay the same keep their formatting. */
const everywhere = ({ subject, full_text }: MailDraft, change: (text: string) => string): MailDraft => ({
  subject: change(subject),
  full_text: full_text.replaceAll(PARAGRAPH, (html) => {
    const text = plainText(html);
    const changed = change(text);
    return changed === text ? html : changed && paragraphsToHtml([changed]);
  }),
});
const say =
  (tone: Tone, hello: string) =>
  (mail: MailDraft): MailDraft =>
    everywhere(mail, (text) =>
      text
        .split('\n')
        .map((line) =>
          sentencesIn(line)
            .map((one) => inTone(one, tone))
            .join(' '),
        )
        .join('\n')
        .replace(/^(?:Hi|Dear) (?=[^,.]+,$)/, hello),
    );

const ENGLISH = String.raw`[“"「]?([^\p{sc=Han}，。“”"「」]+)[”"」]?`;
/** All changes that the assistant can make to a mail. */
const CHANGES: readonly Change[] = [
  {
    example: '把“photos”改成“a catalogue”',
    words: new RegExp(String.raw`把?[“"「]([^”"」]+)[”"」]\s*[改换]成\s*${ENGLISH}`, 'u'),
    apply: (mail, from = '', to = '') => everywhere(mail, (text) => text.replaceAll(from, () => to)),
  },
  {
    example: '删掉“May I send you photos?”',
    words: /删[掉除]\s*[“"「]([^”"」]+)[”"」]/,
    apply: (mail, words = '') => everywhere(mail, (text) => text.replace(words, '').trim()),
  },
  {
    example: '主题改成 New lamps for spring',
    words: new RegExp(String.raw`(?:主题|标题)[改换]成\s*${ENGLISH}`, 'u'),
    apply: (mail, subject = '') => ({ ...mail, subject }),
  },
  {
    example: '称呼改成 Dear Ms Weber',
    words: new RegExp(String.raw`称呼[改换]成\s*${ENGLISH}`, 'u'),
    apply: ({ subject, full_text }, greeting = '') => ({
      subject,
      full_text: full_text.replace(/<p\b[^>]*>.*?<\/p>/s, () => paragraphsToHtml([`${greeting},`])),
    }),
  },
  {
    example: '加上 We can visit you in May.',
    words: new RegExp(String.raw`加[上一句：:\s]*${ENGLISH}`, 'u'),
    // Above the signature.
    apply: ({ subject, full_text }, sentence = '') => ({
      subject,
      full_text: full_text.replace(/(?=<p\b(?!.*<p\b))/s, () => paragraphsToHtml([sentence])),
    }),
  },
  { example: '短一点', words: /短|简洁/, apply: say('short', 'Hi ') },
  { example: '正式一点', words: /正式|客气|礼貌/, apply: say('formal', 'Dear ') },
  { example: '随意一点', words: /随意|轻松|热情|友好/, apply: say('friendly', 'Hi ') },
];
export const EXAMPLES = CHANGES.map(({ example }) => example);

/** Finds a request for one of these changes. */
export const ANY_CHANGE = new RegExp(CHANGES.map(({ words }) => words.source).join('|'), 'u');

/** The mail with all changes that a request asks for; undefined if there are none. */
export function editMail(before: MailDraft, request: string): MailDraft | undefined {
  let mail = before;
  for (const { words, apply } of CHANGES) {
    const [found, ...groups] = words.exec(request) ?? [];
    if (found) mail = apply(mail, ...groups.map((one) => one.trim()));
  }
  return mail.subject === before.subject && mail.full_text === before.full_text ? undefined : mail;
}

/** Says which parts of a request ask for none of these changes, if there are any. */
export function leftOut(request: string): string[] {
  const marked = CHANGES.reduce((text, { words }) => text.replace(words, '✓'), request);
  const parts = marked.split(/[，。；\n]/).filter((part) => /^(?!.*✓).*(?:[加改换删]|翻译)/.test(part));
  return parts.length ? [`“${parts.join('，')}”没有做到。要加的句子请用英文写。`] : [];
}
