import type { AgentRecord } from '../../agents/records';
import { recordOrEmpty } from '../../agents/merge';
import { escapeHtml } from '../../core/responses';
import { DAY, MINUTE } from '../../core/clock';
import type { KeyContact, ProspectCompany } from '../../prospects/records';
import type { Trade } from '../../trade/example';
import { goodsOf, englishName } from '../../trade/goods';
import { certificatesInEnglish, cityOf, deliveryTimesInEnglish } from '../../trade/sentences';
import type { PoolMember, StoredStep } from '../records';
import { templatesOf, type Template } from '../config/template';
import { nextWorkTime } from '../work-hours';
import { reachableContacts } from './reachable-contacts';

interface MailText {
  subject: string;
  lines: string[];
  rationale: string;
}

/** The mail texts for a company, about the goods for which it was found or the user's main goods. */
function mailTexts(company: ProspectCompany, trade: Trade): MailText[] {
  const goods = englishName(goodsOf(company) ?? trade.goods[0], trade.goods);
  return [
    {
      subject: `Quick question about your range of ${goods}`,
      lines: [
        `I noticed ${company.display_name} has been expanding its range of ${goods} this year. We make the same category in ${cityOf(trade)} and would like to supply your region.`,
        `${deliveryTimesInEnglish(trade)}${certificatesInEnglish(trade)}`,
        'Would it make sense to send you three models that fit your current price range?',
      ],
      rationale: '首封介绍身份，只提一个容易回答的问题',
    },
    {
      subject: `Restocking ${goods} before the season`,
      lines: [
        `One more thing that may be useful: a first order can mix several models of our ${goods}, so that you see what sells.`,
        'The price list is ready, and I can send it together with photos of this week’s production.',
        'Which of your lines has the longest lead time at the moment?',
      ],
      rationale: '第二封补充首单可以混装',
    },
    {
      subject: `Samples for ${company.display_name}?`,
      lines: [
        'I know how full a buyer’s inbox is, so this is my last note for now.',
        'If you like, I will send two samples and the price list, free of charge. A short “yes” or “not now” is enough.',
      ],
      rationale: '最后一封轻提醒，主动提出寄样',
    },
  ];
}

const paragraphs = (lines: readonly string[]) =>
  lines.map((line) => `<p>${escapeHtml(line).replaceAll('\n', '<br>')}</p>`).join('');

/** Fills in the placeholders of a template and adds the sender's name. */
function fromTemplate(
  { subject, html }: Template,
  values: Readonly<Record<string, string>>,
  sender: string,
): Partial<StoredStep> {
  const fill = (text: string, change = (value: string) => value) =>
    text.replaceAll(/\{(name|company_name)\}/g, (_, word: string) => change(values[word] ?? ''));
  return {
    ...(subject ? { subject: fill(subject) } : {}),
    full_text: fill(html, escapeHtml) + paragraphs([sender]),
  };
}

/** Whether the assistant sends mails without approval. */
export const isAutomatic = ({ prompt_slots }: AgentRecord): boolean =>
  recordOrEmpty(prompt_slots['schedule'])['execution_mode'] === 'full_auto';

/** Writes three mails to the first contact and two to the second one, if any. */
export function writeSteps(
  member: Pick<PoolMember, 'id'>,
  agent: AgentRecord,
  company: ProspectCompany,
  from: number,
  trade: Trade,
): StoredStep[] {
  const isReleased = isAutomatic(agent);
  const { sender_name } = recordOrEmpty(agent.prompt_slots['sender']);
  const sender = typeof sender_name === 'string' && sender_name ? sender_name : trade.sender;
  const templates = templatesOf(agent);
  const texts = mailTexts(company, trade).slice(0, templates.length || undefined);
  const write = (contact: KeyContact, order: number) => {
    const begin = nextWorkTime(agent, from + order * DAY + MINUTE);
    return texts.slice(0, order ? 2 : 3).map((letter, index): StoredStep => {
      const first = contact.name.split(' ')[0] || 'there';
      const template = templates[index];
      return {
        id: 0,
        step_key: `mail-${order + 1}-${index + 1}`,
        sequence_no: index + 1,
        status: isReleased || index ? 'PENDING' : 'AWAITING_APPROVAL',
        is_approved: isReleased,
        is_released: isReleased,
        scheduled_at: new Date(nextWorkTime(agent, begin + index * 3 * DAY)).toISOString(),
        executed_at: null,
        send_now_since: null,
        contact_id: contact.contact_uid,
        contact_name: contact.name,
        contact_title: contact.title,
        contact_email: contact.email,
        subject: letter.subject,
        full_text: paragraphs([`Hi ${first},`, ...letter.lines, `Best regards,\n${sender}`]),
        rationale: letter.rationale,
        ...(template
          ? fromTemplate(template, { name: first, company_name: company.display_name }, sender)
          : {}),
      };
    });
  };
  return reachableContacts(company)
    .slice(0, 2)
    .flatMap(write)
    .toSorted((a, b) => a.scheduled_at.localeCompare(b.scheduled_at))
    .map((step, index) => ({ ...step, id: member.id * 10 + index + 1 }));
}
