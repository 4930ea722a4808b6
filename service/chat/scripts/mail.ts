import { clausesOf, countOf } from '../../edit-requests/read-request';
import { englishName } from '../../trade/goods';
import { askForNames, missingInSignature, signatureOf } from '../../outreach/texts/facts';
import { editMailBy } from '../../outreach/texts/edit-mail';
import { paragraphOf } from '../../outreach/texts/mail-paragraphs';
import { MAX_POINTS, mailTexts, sellingPoints } from '../../outreach/texts/plan-mails';
import { quoteMail } from '../../outreach/texts/quoted-mail';
import {
  contentsOf,
  describeUnknown,
  onlyEnglish,
  readWishes,
  REMINDER,
  STYLE,
} from '../../outreach/texts/wishes';
import { findOffer, firstNameToGreet, isCompanyKnown, sortByImports } from './company';
import type { AnswerScript, ScriptInput } from './script';

/** A first mail, or a reminder, to the company that the user means. */
function writeMailTo(input: ScriptInput, at = 0) {
  const { trade, text } = input;
  // "说我们给意大利品牌代工过" tells nothing about the recipient.
  const recipient = contentsOf(text).reduce((rest, content) => rest.replace(content, ''), text);
  const { company, ...offer } = findOffer({ ...input, text: recipient });
  const name = company.display_name;
  // A request may name only a country: "收件人是法国一家批发商".
  const isNamed = isCompanyKnown(input) && (text.includes(name) || !!input.findCompany(name));
  const person = isNamed ? firstNameToGreet(company, text) : 'there';
  const goods = englishName(offer.product, trade.englishNames);
  const isReminder = REMINDER.test(input.lastMails.length ? text : text.replace('再写一封', ''));
  // "给第二家也写一封"
  const earlier =
    !isReminder && /也|同样|一样|照|是[写发]?给/.test(text) ? (input.wishes ?? '').split('\n') : [];
  const requests = [text, ...earlier.filter((one) => /开发信|[写来发].*(?:[封信]|邮件)/.test(one))];
  const wishes = readWishes([...new Set(requests.flatMap(contentsOf))], trade);
  // What he has said in favour of his goods before, too.
  const points = isReminder ? [] : sellingPoints(trade, goods).filter(({ english }) => !english);
  const before = points.slice(0, MAX_POINTS).map(({ clause }) => clause);
  const write = (sentences: readonly string[] = [], number = 0) =>
    mailTexts(
      isNamed ? name : 'your company',
      isNamed ? offer : { product: offer.product },
      trade,
      sentences,
      number,
    );
  const isLast =
    /最后[那一]?[封次]|第[三四][封次]/.test(text) || input.lastMails.at(-1)?.subject === write()[1]!.subject;
  const number = isReminder ? (isLast ? 2 : 1) : 0;
  const { subject, lines } = write(wishes.sentences, number)[number]!;
  const paragraphs = [`Hi ${person},`, ...lines, `Best regards,\n${signatureOf(trade)}`];
  const draft = { subject, full_text: paragraphs.map((one) => paragraphOf(one).html).join('') };
  const styles = clausesOf(text)
    .filter((clause) => STYLE.test(clause))
    .map((clause) =>
      clause
        .replace(/^.*[三3] ?句.*/, '短一点')
        .replace(/^.*介绍/, '介绍')
        // "每家写一封，别一模一样"
        .replace(/^.*[别不].*(?:一样|雷同).*/, ['', '随意一点', '正式一点'][at % 3]!),
    )
    .filter(Boolean);
  const { mail } = editMailBy(draft, styles, { trade, wishes: text, translate: input.translate ?? String });
  return {
    company,
    isNamed,
    isReminder,
    unknown: wishes.unknown,
    before,
    mail: `**Subject:** ${mail.subject}\n\n${quoteMail({ ...mail, subject: '' })}`,
  };
}

const TO_EACH =
  /第.{1,2}家?[和跟、]第|排?前[两二三四五][名的]|给他们.*开发信|[这那前]\s*[几两\d二三四五六七八九十]+\s*家|每[家个]|各(?:写|来|发)|都(?:写|来|发)|挨个|一家一封|分别|其[他它余].?家|剩/;
const MAX_MAILS = 5;

/** Writes a first mail in English, or one to each company of the list. */
export const outreachMail: AnswerScript = (reply, input) => {
  const { text, trade, quotes, companies, lastCompany } = input;
  const isForEach = (TO_EACH.test(text) || quotes.length > 1) && companies.length > 1;
  const others = companies.filter(
    ({ display_name }) => !/剩|其[他它余]/.test(text) || display_name !== lastCompany,
  );
  const meant = sortByImports(others)
    .slice(0, Math.min(countOf(text, '家') ?? MAX_MAILS, MAX_MAILS))
    .map(({ id, display_name }) => [{ type: 'company_basic' as const, id, display_name }]);
  const written = (isForEach ? meant : [quotes]).map((one, at) =>
    writeMailTo({ ...input, quotes: one }, isForEach ? at : 1),
  );
  const { company, isNamed, isReminder, unknown, before } = written[0]!;
  const about = isForEach
    ? [`共 ${written.length} 家公司`]
    : [`公司：${company.display_name}`, '查看在售产品与近期采购'];
  reply.step('了解收件人', isNamed ? about : ['没有指定公司']).step('撰写开发信', ['控制在 120 词以内']);
  // The client also shows the mail of a quoted company in that company's profile.
  if (quotes.length && !isForEach) reply.company(company);
  const notes = [
    describeUnknown(unknown),
    isNamed ? '' : '还没有指定收件公司。告诉我公司名，第一句就能写对方。',
    isNamed && !company.key_contact.length
      ? `${company.display_name} 还没有联系人，称呼先写了 there。可以先让我找联系人。`
      : '',
    ...askForNames(trade),
    onlyEnglish(text),
    `想看中文，说“中文意思”。建议在对方时间周二或周三上午发送；4 个工作日没有回复，再${isReminder ? '发最后一封短信' : '发第二封'}。`,
  ];
  reply
    .endSteps()
    .say(
      [
        isForEach
          ? `进口最多的 ${written.length} 家，每家一封：`
          : unknown.length
            ? '先写成这样，还差几句：'
            : '可以直接使用的版本：',
        ...written.map((one) => (isForEach ? `### ${one.company.display_name}\n\n${one.mail}` : one.mail)),
        ...notes.filter(Boolean),
      ].join('\n\n'),
    );
  const missing = [...missingInSignature(trade), ...unknown];
  return {
    intent: ['outreach_email'],
    kb_used: input.hasKnowledgeBase,
    // What he has not asked for in this mail is no reason to ask, but belongs to the same form.
    untranslated: missing.length ? [...missing, ...before] : [],
  };
};
