import { patternOf } from '../../edit-requests/patterns';
import { asideIn } from '../../edit-requests/asides';
import {
  beginningOf,
  clausesOf,
  contentOf,
  englishIn,
  isDescription,
  positionOf,
  replacementIn,
  replaceWords,
} from '../../edit-requests/read-request';
import { CLAIM_SENTENCES, claimInEnglish, readClaims, typedFor } from '../../trade/claims';
import { isPlural } from '../../trade/agreement';
import type { Trade } from '../../trade/example';
import { findCertificates } from '../../trade/company-facts';
import { nameOfOwn, namesOf } from '../../trade/goods';
import { sentenceOf } from '../../trade/typed-english';
import { changeSignature, isPostscript } from './change-signature';
import { factIn, FACTS, includesFact, saidAbout, sameAs, statedIn, termsIn, type Fact } from './facts';
import { bodyOf, changeSentences, edited, refuse, replaceSentences } from './mail-edit';
import type { EditContext, Mail, MailDraft, MailEdit } from './mail-edit';
import {
  paragraphOf,
  partNamedIn,
  readMail,
  sentencesOf,
  writeMail,
  type Paragraph,
} from './mail-paragraphs';
import { addSentence, sellingPoints } from './plan-mails';
import { deletePart, findSentences } from './find-sentences';
import { replaceInMail } from './replace-in-mail';
import { fill, rowsOf } from './sentence';
import tones from './tones.txt?raw';
import { onlyEnglish, OURSELVES } from './wishes';
import { POLITE_SENTENCES, reword, TONES } from './wordings';

/** "质保三年" for "质保改成三年", "一年质保改成三年" and "质保那句改成质保三年". */
const newContent = (request: string): string => {
  const { from, to } = replacementIn(request) ?? { from: '', to: request };
  const subject = from.replace(/[\d一二两三四五六七八九十]+\s*\p{sc=Han}|[这那]句话?$/u, '');
  return to.startsWith(subject) ? to : subject + to;
};

/** "把 ATEX 写上" is about certificates. */
const withTopic = (clause: string): string =>
  findCertificates(clause).held.length ? `认证${clause}` : clause;

const withoutFigures = (sentence: string): string =>
  sentence.replaceAll(/\d[\d.,–]*|\b(?:one|two|three|five|a lifetime)\b/g, '#');
/**
 * Says the usual sentences in fewer words, without terms such as the time for samples. If that has been done or is not enough, keeps
 * only who writes, what he offers, the last question, and what the user has asked for.
 */
function shorten(mail: Mail, clause: string, { trade, wishes = '' }: EditContext): MailEdit {
  if (bodyOf(mail).some((one) => /^Thank.* for your (?:interest|enquiry|reply|mail|question)/.test(one)))
    return refuse('这是回复，每句都在回答对方，没有删。要去掉哪一句，直接说就行，例如“别提认证”');
  const wanted = readClaims(clausesOf(wishes).map(contentOf), trade).flatMap(({ english }) => english ?? []);
  const wantedWords = withoutFigures(wanted.join(' '));
  const isWished = (sentence: string) =>
    POLITE_SENTENCES.includes(sentence) ||
    wanted.some((one) => factIn(one) && factIn(one) === factIn(sentence)) ||
    /USD \d/.test(sentence) ||
    wantedWords.includes(withoutFigures(sentence.replace(/^They /, `Our ${nameOfOwn(trade)} `)));
  const question = bodyOf(mail).findLast(isQuestion);
  const others = bodyOf(mail).filter((sentence) => sentence !== question && !isWished(sentence));
  const opening = others.filter((sentence) => !factIn(sentence)).slice(0, 2);
  const named = partNamedIn(clause, mail.body) ?? others;
  const details = others.filter((sentence) => !opening.includes(sentence) && named.includes(sentence));
  const terms = details.filter((sentence) => factIn(sentence) && !sentence.includes('certif'));
  const without = (removed: string[], before = mail) =>
    edited(
      mail,
      replaceSentences(before, removed),
      `改短了${removed.length ? `，删掉${removed.map(beginningOf).join('、')}` : '，要点都还在'}`,
      '这封邮件已经很短，没有再删',
    );
  const brief = without(
    terms,
    changeSentences(mail, (one) => reword(one, 'short') ?? one),
  );
  return brief.mail && !/[删半句段]/.test(clause) ? brief : without(details);
}

/** Says the whole mail in this tone, with some of the `POLITE_SENTENCES`: a wish at the beginning, thanks at the end. */
const setTone =
  (tone: (typeof TONES)[number], polite: number, done: string) =>
  (mail: Mail): MailEdit => {
    const [stranger, hello] = tone === 'formal' ? ['Dear Sir or Madam', 'Dear '] : ['Hi there', 'Hi '];
    const greet = (text: string) =>
      text
        .replace(/^(?:Dear Sir or Madam|Hello|Hi there)(?=,)/, stranger)
        .replace(/^(?:Dear|Hello|Hi) /, hello);
    const { body } = changeSentences(mail, (one) =>
      POLITE_SENTENCES.includes(one) ? '' : (reword(one, tone) ?? one),
    );
    const [wish, thanks] = POLITE_SENTENCES.map((one, at) => (at < polite ? [paragraphOf(one)] : []));
    const greeting = mail.greeting.map((one) => paragraphOf(greet(one.text)));
    return edited(mail, { ...mail, greeting, body: [...wish!, ...body, ...thanks!] }, done);
  };

/** Says the sentences that a request names in other words: "第二句换掉". Without a name, all. */
function rewordPart(mail: Mail, clause: string, context: EditContext): MailEdit {
  const { sentences: named } = findSentences(clause, mail, context);
  const isOpening = /开头/.test(clause);
  const isAll = isOpening || !(named.length || /第|关于|那[句段]/.test(clause));
  const old = (isAll ? bodyOf(mail) : named).filter((one) => reword(one)).slice(0, isOpening ? 1 : undefined);
  if (!old.length)
    return refuse(`“${clause}”没有做：这句我没有别的写法。想换成什么可以直接说，例如“第二句换成可以贴牌”`);
  const after = changeSentences(mail, (one) => (old.includes(one) && reword(one)) || one);
  const done = old.length > 1 ? '换了说法' : `${beginningOf(old[0]!)}换成“${reword(old[0]!)}”`;
  return edited(mail, after, done);
}

const isQuestion = (sentence: string): boolean => sentence.endsWith('?');
/** Whether a sentence tells something about the offer, rather than open or close the mail. */
const isStatement = (sentence: string): boolean =>
  !isQuestion(sentence) &&
  !reword(sentence) &&
  !/^(?:Thank|(?:I |We )?look|Please|Feel free|Let me|If|Just|I will (?!be )|I hope)/i.test(sentence);

/** Adds a sentence where the request wants it, else a question to the last one, and a statement to the others. */
function insert({ body }: Mail, text: string, request: string, goods: string): Paragraph[] {
  const named = positionOf(request, '自然段|段');
  const isAtStart =
    /开头|最前/.test(request) ||
    /^(?:We (?:met|found|have looked)|It was|Thank you for (?!your time)|I hope (?:you|this))/.test(text);
  const isAtEnd =
    /[结末]尾|最后.{0,2}[加写放补说提]/.test(request) ||
    /^(?:Thank you for your time|We (?:wish|look forward))/.test(text);
  if (named === undefined && (isAtStart || isAtEnd))
    return body.toSpliced(isAtStart ? 0 : body.length, 0, paragraphOf(text));
  const belongs = isQuestion(text) ? isQuestion : isStatement;
  const at = named ?? body.findLastIndex((paragraph) => sentencesOf(paragraph).some(belongs));
  const paragraph = named === undefined && at < 0 ? undefined : body.at(at);
  // Formatted text stays as it is.
  if (!paragraph || /<(?!\/?(?:p|br)\b)/.test(paragraph.html)) {
    const opening = body.findIndex((one) => !POLITE_SENTENCES.includes(one.text) && !isQuestion(one.text));
    const end = isQuestion(text) ? body.length : opening + 1;
    return body.toSpliced(paragraph ? body.indexOf(paragraph) + 1 : end, 0, paragraphOf(text));
  }
  const sentences = sentencesOf(paragraph);
  const end = sentences.findLastIndex(belongs) + 1 || sentences.length;
  const changed = [...addSentence(sentences.slice(0, end), text, goods), ...sentences.slice(end)];
  return body.with(at, paragraphOf(changed.join(' ')));
}
/** Adds a sentence, or puts it in place of one that says the same with other values. */
const add = (mail: Mail, text: string, old: string | undefined, request: string, goods: string): Mail =>
  old ? replaceSentences(mail, [old], text) : { ...mail, body: insert(mail, text, request, goods) };

function addFact(mail: Mail, fact: Fact, clause: string, trade: Trade, translate = String): MailEdit {
  const { name, words, read, sentence } = fact;
  const values = read(trade);
  // "The minimum order is 300 pairs per style." is no general fact.
  if (!values && bodyOf(mail).some((one) => words.test(translate(one)))) return refuse(`${name}原来就写着`);
  if (!values)
    return refuse(`没有写${name}：企业档案里找不到能写成英文的内容。可以直接说，例如“加上交期 30 天”`);
  const old = bodyOf(mail).find(sameAs(sentence[0]));
  // A new price keeps the delivery term.
  const [term = ''] = (old && name === '单价' && /, [A-Z]{3} [^.]+(?=\.$)/.exec(old)) || [];
  const text = fill(sentence[0], { ...values, ...(term ? { term } : {}) });
  // Names and goods may also stand in another sentence.
  const isWritten =
    !old && Object.values(values).some((value) => /^\D{3}/.test(value) && writeMail(mail).includes(value));
  const added = isWritten ? mail : add(mail, text, old, clause, nameOfOwn(trade));
  return edited(mail, added, `${old ? `${name}改成` : `加上${name}`}：${text}`, `${name}原来就写着`);
}

const BEFORE_QUESTION = patternOf('before question');
const BEFORE_CLAIM = /^在?(?:邮件|正文)?(?:第.{1,3}[段句]|最后|开头|[结末]尾)(?:[前后里]面|之[后前]|中|上)?/;
/** Whether it is the last question of a planned mail, which another may replace. */
const isPlannedQuestion = (sentence: string): boolean =>
  isQuestion(sentence) &&
  reword(sentence) !== undefined &&
  !CLAIM_SENTENCES.some(([english]) => english === reword(sentence, 'usual'));

/** Adds what the request says: in English, as a known claim, or as a fact of the company. Undefined if it says nothing known. */
function addContent(mail: Mail, request: string, { trade }: EditContext): MailEdit | undefined {
  // These name a sentence that the mail has: "交期那句挪到最后".
  const [, subject] = /^把?(.{2,10}?)的?[这那]句.*[写加放补][上进回]/.exec(request) ?? [];
  const clause = newContent(request);
  if (!subject && /[这那][句段]/.test(clause) && !englishIn(request)) return undefined;
  const typed = englishIn(clause);
  const stated = statedIn(clause, trade);
  const certificates = findCertificates(clause).held;
  // "首单起订 100 件" is no minimum for all orders, and "BRC和有机认证" more than BRC.
  const isSpecial =
    /首|试|旺季|返单|老客户/.test(clause) || (certificates.length > 0 && claimInEnglish(clause, trade));
  const topics = certificates.length > 1 ? withTopic(clause) : clause;
  const facts =
    typed || isSpecial || BEFORE_QUESTION.test(clause)
      ? []
      : termsIn(topics).filter(({ read }) => read(stated));
  if (facts.length) return inTurn(mail, facts, (one, fact) => addFact(one, fact, clause, stated));
  const content = subject ?? contentOf(clause.replace(BEFORE_QUESTION, '问他')).replace(BEFORE_CLAIM, '');
  const claim = claimInEnglish(content, trade) ?? saidAbout(content, trade);
  // A claim without the user's figures says something else.
  const text = typed ?? (claim && /\d(?!\d?月)/.test(clause) && !/\d/.test(claim) ? undefined : claim);
  if (text) {
    const [name, all] = [nameOfOwn(trade), bodyOf(mail)];
    const sentence = sentenceOf(text, trade);
    const fact = factIn(sentence);
    const isSame = (other: string) =>
      (fact && factIn(other) === fact) ||
      withoutFigures(other.replace(/^(?:They|It) /, `Our ${name} `)) === withoutFigures(sentence);
    const aboutGoods = all.filter((one) => /^(?:Our|They|It) /.test(one)).join(' ');
    const written = [...all, aboutGoods].find((one) => includesFact(one, sentence, name));
    if (written) return refuse(`${beginningOf(written)}原来就写着`);
    const isClosing = isQuestion(sentence) && /最后|[结末]尾/.test(clause);
    const old =
      all.find((one) => includesFact(sentence, one, name) || isSame(one)) ??
      (isClosing ? all.findLast(isPlannedQuestion) : undefined);
    // What is changed must be there.
    if (clause !== request && !old) return undefined;
    const after = add(mail, sentence, old, clause, typed ? '' : name);
    const done = `${old ? `${beginningOf(old)}改成` : '加上'}“${sentence}”`;
    return edited(mail, after, done, `${beginningOf(text)}原来就写着`);
  }
  const known = BEFORE_QUESTION.test(clause)
    ? []
    : FACTS.filter((fact) => fact.words.test(withTopic(clause)));
  const profile = certificates.length ? stated : trade;
  return known.length ? inTurn(mail, known, (one, fact) => addFact(one, fact, clause, profile)) : undefined;
}

/** Adds what the user has said in favour of his goods, and what the profile has about the company and its terms. */
function introduce(mail: Mail, clause: string, context: EditContext): MailEdit {
  const { trade } = context;
  const points = sellingPoints(trade, nameOfOwn(trade));
  const facts = FACTS.filter(({ name, read }) => !/产品|名|价|付款|起订/.test(name) && read(trade));
  const edits = [
    ...points.map((one) => (before: Mail) => editMail(before, `加上${one.clause}`, context)),
    ...facts.map((fact) => (before: Mail) => addFact(before, fact, clause, trade)),
  ];
  return edits.length
    ? inTurn(mail, edits, (one, edit) => edit(one))
    : refuse('企业档案里没有更多可以写的内容。直接告诉我要加什么，例如“加上交期 30 天”');
}

/** Takes only the goods for a shorter subject. */
function changeSubject(mail: Mail, clause: string, { trade }: EditContext): MailEdit {
  const goods = /(?:about|of|for) (.+?)\??$/.exec(mail.subject)?.[1] ?? nameOfOwn(trade);
  const name = goods.replace(/^./, (first) => first.toUpperCase());
  const isShorter = /短|长|简|缩|[就只]写|[产商]品名/.test(clause);
  const text = replacementIn(clause)?.to;
  const [company] =
    /(?<=that )\S.+?(?= buys )|(?<=work with ).+?(?=\.$)/m.exec(bodyOf(mail).join('\n')) ?? [];
  // "标题里放 5-day delivery"
  const [more = ''] = /(?<=[里中][放加]上?\s*)[A-Za-z\d]\P{sc=Han}+$/u.exec(clause) ?? [];
  const longer = more ? `${name}: ${more}` : /公司名/.test(clause) && company ? `${name} for ${company}` : '';
  if (longer) return edited(mail, { ...mail, subject: longer }, `主题改成“${longer}”`);
  if (!isShorter && (/[加删]/.test(clause) || (text && !isDescription(text))))
    return refuse('请直接写出新主题的英文，例如“主题改成 Price list for towels”');
  if (isShorter && name.length >= mail.subject.length) return refuse('主题已经很短，没有改');
  const subject = isShorter ? name : (reword(mail.subject) ?? `Quick question about ${goods}`);
  return { mail: { ...mail, subject }, notes: [`主题改成“${subject}”`] };
}

const keepLastQuestion = (mail: Mail): MailEdit =>
  edited(mail, replaceSentences(mail, bodyOf(mail).filter(isQuestion).slice(0, -1)), '只保留最后一个问题');

/** Adds to the postscript, "PS：样品免费", or removes it. */
function changePostscript(mail: Mail, clause: string, context: EditContext): MailEdit {
  const signature = mail.signature.filter((one) => !isPostscript(one));
  if (/删|去掉|不要/.test(clause)) return edited(mail, { ...mail, signature }, '删掉 P.S.');
  const content = editMail({ ...mail, body: [] }, clause.replace(/^PS[：:]?/, '加上'), context);
  if (!content.mail) return content;
  const text = [mail.signature.find(isPostscript)?.text ?? 'P.S.', ...bodyOf(content.mail)].join(' ');
  return edited(mail, { ...mail, signature: [...signature, paragraphOf(text)] }, `加上“${text}”`);
}

/** "交期那句挪到最后" */
function movePart(mail: Mail, clause: string, context: EditContext): MailEdit {
  const [, part = '', place = ''] = MOVED.exec(clause) ?? [];
  const { sentences, problems } = findSentences(part, mail, context);
  if (!sentences.length) return refuse(`“${clause}”没有做：${problems.join('；')}`);
  const { body } = replaceSentences(mail, sentences);
  const moved = paragraphOf(sentences.join(' '));
  // "放前面" leaves the opening where it is.
  const at = /最前|头|第一/.test(place) ? 0 : place === '前' ? 1 : body.length;
  return edited(mail, { ...mail, body: body.toSpliced(at, 0, moved) }, `${beginningOf(moved.text)}换了位置`);
}
const MOVED = /^(.+?)(?:[放挪移调提]到?|往)(最?[前后]|开头|[结末]尾|第一[段句])[面去边]*$/;

/** "第二段和第三段换一下" */
function swapParts(mail: Mail, clause: string): MailEdit {
  const places = SWAPPED.exec(clause)!.slice(1);
  const [one = [], other = []] = places.map((place) => partNamedIn(place, mail.body));
  if (!one.length || !other.length) return refuse(`“${clause}”没有做：正文只有 ${mail.body.length} 段`);
  const swapped = new Map([...one, ...other].map((sentence) => [sentence, '']));
  swapped.set(one[0]!, other.join(' ')).set(other[0]!, one.join(' '));
  const after = changeSentences(mail, (sentence) => swapped.get(sentence) ?? sentence);
  return edited(mail, after, '换了位置');
}
const SWAPPED = /(第.{1,2}[段句])[和跟与](第.{1,2}[段句]).*(?:换|对调)/;

/** "只留第一段" */
function keepPart(mail: Mail, clause: string, context: EditContext): MailEdit | undefined {
  const { sentences } = findSentences(clause.slice(2), mail, context);
  const after = changeSentences(mail, (one) => (sentences.includes(one) ? one : ''));
  return sentences.length ? edited(mail, after, `只留下${beginningOf(sentences.join(' '))}`) : undefined;
}

type Edit = (mail: Mail, clause: string, context: EditContext) => MailEdit | undefined;
/** Wishes about the words of the mail, not about what it says: "写得客气点", but not "提一下我们很客气". */
const style = (words: string) => new RegExp(`^(?!.*(?:[加提补]|写[上进])).*(?:${words})`);
/** The tones that users want, with the number of `POLITE_SENTENCES`. Wishes without a tone are refused. */
const TONE_EDITS = rowsOf(tones).map(([name, polite, done = '', words = '']) => {
  const tone = TONES.find((one) => one === name);
  return tone
    ? ([style(words), setTone(tone, Number(polite), done)] as const)
    : ([new RegExp(words, 'i'), () => refuse(done)] as const);
});
/** What the parts of a request ask for. The first that fits counts. */
const EDITS: readonly (readonly [wish: RegExp, edit: Edit])[] = [
  [/^PS/, changePostscript],
  [patternOf('about signature'), changeSignature],
  [MOVED, movePart],
  [SWAPPED, swapParts],
  [/^只[留要保]/, keepPart],
  [/./s, replaceInMail],
  [/(?:只|(?<![加补写]上?)一个).*问题|只问一|别的.*问/, keepLastQuestion],
  [/标题|主题|题目/, changeSubject],
  [patternOf('deletes'), deletePart],
  [patternOf('shorter'), shorten],
  [/详细|具体|多写|丰富|长一点|太短|说服力/, introduce],
  ...TONE_EDITS,
  [style('(?<!调)换[一个种掉]|[重改]写|重新写|另写|改一?[版下]|说法|重来'), rewordPart],
  [/留着|保留|别[动删]/, (_, clause) => refuse(`“${clause}”：这封邮件已经很短，没有再删`)],
  [/./s, addContent],
];

/** Carries out one part of a request. */
function editMail(mail: Mail, clause: string, context: EditContext): MailEdit {
  if (OURSELVES.test(contentOf(clause))) return introduce(mail, clause, context);
  const own = typedFor(clause, context.trade);
  if (own) return addContent(mail, `加上：${own}`, context)!;
  for (const [wish, edit] of EDITS) {
    const result = wish.test(clause) && edit(mail, clause, context);
    if (result) return result;
  }
  if (onlyEnglish(clause)) return refuse(onlyEnglish(clause));
  const { to = contentOf(clause) } = replacementIn(clause) ?? {};
  // Of a shown mail, users rather say how to change it.
  const isRequest = isDescription(to) || asideIn(to, -2.5);
  return {
    notes: [
      `“${clause}”没有做：${isRequest ? '这样改我还不会' : '没有现成的英文。直接给我英文句子就能加上'}`,
    ],
    untranslated: isRequest ? [] : [to],
  };
}

/** Edits a mail for one item after another. */
function inTurn<Item>(first: Mail, items: readonly Item[], edit: (mail: Mail, item: Item) => MailEdit) {
  const notes: string[] = [];
  const untranslated: string[] = [];
  let mail = first;
  for (const item of items) {
    const result = edit(mail, item);
    notes.push(...result.notes);
    untranslated.push(...(result.untranslated ?? []));
    mail = result.mail ?? mail;
  }
  return { mail, notes, untranslated };
}

/** Names the goods where their sentences begin, and no second time. */
function nameGoods(before: Mail, after: Mail, goods: string): Mail {
  const ours = `Our ${goods} `;
  const [old, all] = [bodyOf(before), bodyOf(after)];
  return changeSentences(after, (one, previous) => {
    if (previous.startsWith(ours) || /^(?:They|It) /.test(previous))
      return one.replace(ours, isPlural(goods) ? 'They ' : 'It ');
    const isMoved = old.includes(one) && old[old.indexOf(one) - 1] !== all[all.indexOf(one) - 1];
    // "Our mills run on 220 V. You can choose a motor. They are quiet."
    const subject = all.slice(0, all.indexOf(one)).findLast((other) => !/^(?:You|We|I) /.test(other)) ?? '';
    return isMoved && !subject.startsWith(ours) && !/^(?:They|It) /.test(subject)
      ? one.replace(/^(?:They|It) /, ours)
      : one;
  });
}

const NAMING = patternOf('naming');
/** Carries out the parts of a request. */
export function editMailBy(draft: MailDraft, clauses: readonly string[], context: EditContext) {
  const before = { ...readMail(draft.full_text), subject: draft.subject };
  const wishes = [context.wishes, ...clauses].join('\n');
  // The user may have several goods.
  const { goods, englishNames } = context.trade;
  const offered = goods.find((one) =>
    namesOf(one, englishNames).some((name) => draft.full_text.includes(name)),
  );
  const trade: Trade = offered ? { ...context.trade, goods: [offered, ...goods] } : context.trade;
  const [name = '', ...former] = namesOf(trade.goods[0], englishNames);
  const shown = former.find((old) => draft.full_text.includes(old)) ?? name;
  // All that follows "PS：" belongs to it.
  const postscript = clauses.findIndex((one) => one.startsWith('PS：'));
  const requests = readClaims(clauses, trade).map(({ clause }, at) =>
    postscript >= 0 && at > postscript ? `PS：${clause}` : clause.replace(NAMING, `${shown}改成`),
  );
  const { mail, notes, untranslated } = inTurn(before, requests, (one, clause) =>
    editMail(one, clause, { ...context, trade, wishes }),
  );
  const rename = (text: string) => former.reduce((all, old) => replaceWords(all, old, name).text, text);
  const after = mail === before ? draft : { ...mail, full_text: writeMail(nameGoods(before, mail, name)) };
  if (after === draft && rename(draft.full_text) === draft.full_text)
    return { mail: draft, notes, untranslated };
  return {
    mail: { subject: rename(after.subject), full_text: rename(after.full_text) },
    notes: notes.filter(
      (note, at) =>
        !note.endsWith('本来就是这样，没有改') &&
        // "署名用 Lily Chen，公司英文名是……"
        !(note.startsWith('署名改成') && notes.slice(at + 1).some((other) => other.startsWith('署名改成'))),
    ),
    untranslated,
  };
}
