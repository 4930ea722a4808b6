import { beginningOf, clausesOf, englishIn, positionOf, quotedIn } from '../../edit-requests/read-request';
import { claimInEnglish, readClaims } from '../../trade/claims';
import type { Trade } from '../../trade/example';
import { englishName, isLatin } from '../../trade/goods';
import { cityOf } from '../../trade/sentences';
import { companyInEnglish, FACTS, isFact, sameAs, statedIn, termsIn, type Fact } from './facts';
import { bodyOf, edited, refuse, replaceSentences } from './mail-edit';
import type { EditContext, Mail, MailDraft, MailEdit } from './mail-edit';
import { paragraphOf, readMail, sentencesOf, writeMail, type Paragraph } from './mail-paragraphs';
import { POLITE_SENTENCES } from './other-sentences';
import { addSentence } from './plan-mails';
import { replaceInMail, sentencesMeant, sign } from './replace-in-mail';
import { fill } from './sentence';

const goodsIn = ({ goods, englishNames }: Trade): string => englishName(goods[0], englishNames);

/** Keeps who writes, what he offers, the last question, and what the user has asked for. */
function shorten(mail: Mail, { trade, wishes = '' }: EditContext): MailEdit {
  const wanted = clausesOf(wishes);
  const claims = readClaims(wanted, trade).flatMap(({ english }) => english ?? []);
  const facts = FACTS.filter(({ words }) => wanted.some((clause) => words.test(clause)));
  const isWished = (sentence: string) =>
    POLITE_SENTENCES.includes(sentence) ||
    /USD \d/.test(sentence) ||
    wishes.includes(sentence.replace(/\.$/, '')) ||
    claims.some((claim) => claim.includes(sentence.replace(/^They /, `Our ${goodsIn(trade)} `))) ||
    facts.some((fact) => sameAs(fact.sentence[0])(sentence));
  const question = bodyOf(mail).findLast((sentence) => sentence.endsWith('?'));
  const others = bodyOf(mail).filter((sentence) => sentence !== question && !isWished(sentence));
  const opening = others.filter((sentence) => !isFact(sentence)).slice(0, 2);
  const details = others.filter((sentence) => !opening.includes(sentence));
  return edited(
    mail,
    replaceSentences(mail, details),
    '改短了，留下开头、结尾的问题和你要写的内容',
    '这封邮件已经很短，没有再删',
  );
}

function makePolite(mail: Mail): MailEdit {
  const greeting = mail.greeting.map(({ text }) =>
    paragraphOf(text.replace(/^(?:Hi|Hello) (?!there)/, 'Dear ')),
  );
  const [wish = [], thanks = []] = POLITE_SENTENCES.map((one) =>
    bodyOf(mail).includes(one) ? [] : [paragraphOf(one)],
  );
  const after = { ...mail, greeting, body: [...wish, ...mail.body, ...thanks] };
  return edited(mail, after, '语气更客气：称呼用 Dear，加上问候和道谢');
}

/** Adds a sentence where the request wants it, else before the closing question. */
function insert({ body }: Mail, text: string, request: string, goods: string): Paragraph[] {
  const named = positionOf(request, '自然段|段');
  if (named === undefined && /开头|最前/.test(request)) return [paragraphOf(text), ...body];
  if (named === undefined && /结尾|最后/.test(request)) return [...body, paragraphOf(text)];
  const question = body.findLastIndex((paragraph) => paragraph.text.endsWith('?'));
  const sentences = body[question] ? sentencesOf(body[question]) : [];
  if (named === undefined && sentences.length > 1)
    return body.with(question, paragraphOf(sentences.toSpliced(-1, 0, text).join(' ')));
  const at = named ?? (question < 0 ? body.length - 1 : question) - 1;
  const paragraph = at || named === 0 ? body.at(at) : undefined;
  // Formatted text stays as it is.
  return !paragraph || /<(?!\/?(?:p|br)\b)/.test(paragraph.html)
    ? body.toSpliced(at + 1, 0, paragraphOf(text))
    : body.with(at, paragraphOf(addSentence(sentencesOf(paragraph), text, goods).join(' ')));
}
/** Adds a sentence, or puts it in place of the one that says the same with other values. */
function add(mail: Mail, text: string, isSame: (other: string) => boolean, request: string, goods: string) {
  const other = bodyOf(mail).find(isSame);
  if (other) return replaceSentences(mail, [other], text);
  return { ...mail, body: insert(mail, text, request, goods) };
}

function addFact(mail: Mail, { name, read, sentence }: Fact, clause: string, trade: Trade): MailEdit {
  const values = read(trade);
  if (!values)
    return refuse(`没有写${name}：企业档案里找不到能写成英文的内容。可以直接说，例如“加上交期 30 天”`);
  const text = fill(sentence[0], values);
  const isSame = sameAs(sentence[0]);
  // Names and goods may also stand in another sentence.
  const names = bodyOf(mail).some(isSame)
    ? []
    : Object.values(values).filter((value) => /^\D{3}/.test(value));
  const isWritten = names.some((one) => writeMail(mail).includes(one));
  const after = isWritten ? mail : add(mail, text, isSame, clause, goodsIn(trade));
  return edited(mail, after, `加上${name}：${text}`, `${name}原来就写着`);
}

const withoutFigures = (sentence: string): string => sentence.replaceAll(/\d[\d.,–]*/g, '#');
/** Adds what the request says: in English, as a known claim, or as a fact of the company. Undefined if it says nothing known. */
function addContent(mail: Mail, clause: string, { trade }: EditContext): MailEdit | undefined {
  const typed = englishIn(clause) ?? (isLatin(clause) ? clause : undefined);
  const stated = statedIn(clause, trade);
  // "首单起订 100 件" is no minimum for all orders.
  const isSpecial = /首|试|旺季|返单|老客户/.test(clause);
  const facts = typed || isSpecial ? [] : termsIn(clause).filter(({ read }) => read(stated));
  if (facts.length) return inTurn(mail, facts, (one, fact) => addFact(one, fact, clause, stated));
  const claim = claimInEnglish(clause.replace(/^在?(?:邮件)?(?:开头|结尾|最后)/, ''), trade);
  // A claim without the user's figures says something else.
  const text = typed ?? (claim && /\d/.test(clause) && !/\d/.test(claim) ? undefined : claim);
  if (text) {
    const sentence = /[.?!]["”’)]*$/.test(text) ? text : `${text}.`;
    const isSame = (other: string) => withoutFigures(other) === withoutFigures(sentence);
    const after = add(mail, sentence, isSame, clause, typed ? '' : goodsIn(trade));
    return edited(mail, after, `加上${beginningOf(text)}`, `${beginningOf(text)}原来就写着`);
  }
  const known = FACTS.filter((fact) => fact.words.test(clause));
  return known.length ? inTurn(mail, known, (one, fact) => addFact(one, fact, clause, trade)) : undefined;
}

function deletePart(mail: Mail, clause: string, context: EditContext): MailEdit {
  const removed = sentencesMeant(clause, mail, context).filter(Boolean);
  if (!removed.length)
    return refuse(`没有找到要删的内容（称呼和署名不算段落，正文有 ${mail.body.length} 段）`);
  // "photos and prices" keeps the photos, and an offer "from Ningbo" stays without its place.
  const item = /价/.test(clause) ? 'prices' : /[A-Za-z][\w &-]*\w/.exec(clause)?.[0];
  const words = new RegExp(
    /在/.test(clause) ? ` from ${cityOf(context.trade)}` : ` and ${item}\\b|\\b${item} and |, ${item}\\b`,
  );
  const shortened = (one: string) => (words.test(one) ? one.replace(words, '') : '');
  const after = removed.reduce((changed, one) => replaceSentences(changed, [one], shortened(one)), mail);
  return after.body.length
    ? edited(mail, after, `删掉${beginningOf(removed.join(' '))}`)
    : refuse('删掉以后正文就空了，没有删');
}

/** Adds a line to the signature: the words of the request, else the company's name. */
function addToSignature(mail: Mail, clause: string, { trade }: EditContext): MailEdit {
  const words = quotedIn(clause) ?? /[A-Z\d+][^\p{sc=Han}]{3,}$/u.exec(clause)?.[0].trim();
  const line = words ?? (/公司/.test(clause) ? companyInEnglish(trade) : '');
  return line
    ? sign(mail, line, true)
    : refuse('还不知道署名里要加的英文。直接写出来就行，例如“署名下面加上 Bright Harbor Co., Ltd.”');
}

/** Takes only the goods for a shorter subject. */
function changeSubject(mail: Mail, clause: string, { trade }: EditContext): MailEdit {
  const goods = /(?:about|of) (.+)$/.exec(mail.subject)?.[1] ?? goodsIn(trade);
  const name = goods.replace(/^./, (first) => first.toUpperCase());
  const isShorter = /短|长|简|[就只]写|[产商]品名/.test(clause);
  if (!isShorter && /[加删]/.test(clause))
    return refuse('请直接写出新的主题，例如“主题改成 Samples of towels”');
  if (isShorter && name.length >= mail.subject.length) return refuse('主题已经很短，没有改');
  const others = [`Samples of ${goods}`, `${name} for your next order`];
  const subject = isShorter ? name : others.find((one) => one !== mail.subject)!;
  return { mail: { ...mail, subject }, notes: [`主题改成“${subject}”`] };
}

/** Carries out one part of a request; undefined when it is none of those that the service knows. */
function editMail(mail: Mail, clause: string, context: EditContext): MailEdit | undefined {
  const replaced = replaceInMail(mail, clause, context);
  if (replaced) return replaced;
  if (/标题|主题|题目/.test(clause)) return changeSubject(mail, clause, context);
  if (/删(?![短减到])|[去拿]掉|(?:别|不要?|不用)再?(?:[写提说放]|出现)(?!.?[太那这得])/.test(clause))
    return deletePart(mail, clause, context);
  if (/短|精简|简洁|压缩|删[减到]|字少|啰嗦|[太么][长多]|句话?就/.test(clause)) return shorten(mail, context);
  if (/[别不].{0,4}(?:正式|客气)/.test(clause)) return undefined;
  if (/客气|礼貌|正式|委婉|[太别].{0,3}硬|生硬|像机器|机器[写翻人]|软一点|热情|自然|说声?谢谢/.test(clause))
    return makePolite(mail);
  if (/(?:只|一个).*问题|只问一/.test(clause)) {
    const questions = bodyOf(mail).filter((sentence) => sentence.endsWith('?'));
    return edited(mail, replaceSentences(mail, questions.slice(0, -1)), '只保留最后一个问题');
  }
  if (/署名|落款|签名/.test(clause)) return addToSignature(mail, clause, context);
  const added = /[改换]成|改.+为/.test(clause) ? undefined : addContent(mail, clause, context);
  if (added || !/加|补|(?<!重)写|提(?!前)|说/.test(clause)) return added;
  return refuse(`“${clause}”我还不会用英文写，没有加。请直接给出英文句子`);
}

/** Edits a mail for one item after another. `unknown` are those for which there is no edit. */
function inTurn<Item>(
  first: Mail,
  items: readonly Item[],
  edit: (mail: Mail, item: Item) => MailEdit | undefined,
) {
  const [notes, unknown]: [string[], Item[]] = [[], []];
  let mail = first;
  for (const item of items) {
    const result = edit(mail, item);
    if (result) notes.push(...result.notes);
    else unknown.push(item);
    mail = result?.mail ?? mail;
  }
  return { mail, notes, unknown };
}
/** Carries out the parts of a request. */
export function editMailBy(draft: MailDraft, clauses: readonly string[], context: EditContext) {
  const before = { ...readMail(draft.full_text), subject: draft.subject };
  const wishes = [context.wishes, ...clauses].join('\n');
  const { mail, ...result } = inTurn(before, clauses, (one, clause) =>
    editMail(one, clause, { ...context, wishes }),
  );
  // The sentence with the goods may be gone.
  const html = writeMail(mail).replaceAll('<p>They ', `<p>Our ${goodsIn(context.trade)} `);
  return { ...result, mail: mail === before ? draft : { subject: mail.subject, full_text: html } };
}
