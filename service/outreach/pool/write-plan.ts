import type { AgentRecord } from '../../agents/records';
import { recordOf } from '../../agents/merge';
import { escapeHtml } from '../../core/answers';
import { DAY, MINUTE } from '../../core/clock';
import { productOf } from '../../prospects/markets';
import type { KeyContact, ProspectCompany } from '../../prospects/records';
import type { PoolMember, StoredPlan, StoredStep } from '../records';
import { templatesOf, type Template } from '../config/template';
import { nextAtWork } from '../work-hours';
import { reachableContacts } from './seeded';

interface Letter {
  subject: string;
  lines: string[];
  rationale: string;
}

const lower = (text: string) => text.replace(/^[A-Z](?=[a-z])/, (sign) => sign.toLowerCase());

function letters(company: ProspectCompany): Letter[] {
  const goods = lower(productOf(company.industry).english);
  return [
    {
      subject: `Quick question about your ${goods} range`,
      lines: [
        `I noticed ${company.display_name} has been expanding its ${goods} this year. We make the same category in Ningbo and supply three distributors in your region.`,
        'Samples leave within 7 days, mass production takes 30. CE and RoHS files are included.',
        'Would it make sense to send you three models that fit your current price range?',
      ],
      rationale: '首封介绍身份，只提一个容易回答的问题',
    },
    {
      subject: `How a wholesaler near you shortened its ${goods} lead time`,
      lines: [
        'One more thing that may be useful: a wholesaler of your size moved two product lines to us last spring and cut its lead time from 75 to 42 days.',
        'The factory is audited every year, and I can share the latest report.',
        'Which of your lines has the longest lead time at the moment?',
      ],
      rationale: '第二封给出同类客户的案例',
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

/** The user's own words, with the customer where they name him, and signed. */
function fromTemplate(
  { subject, html }: Template,
  known: Readonly<Record<string, string>>,
  sender: string,
): Partial<StoredStep> {
  const fill = (text: string, change = (value: string) => value) =>
    text.replaceAll(/\{(name|company_name)\}/g, (_, word: string) => change(known[word] ?? ''));
  return {
    ...(subject ? { subject: fill(subject) } : {}),
    full_text: fill(html, escapeHtml) + paragraphs([sender]),
  };
}

/** Its mails go out without anybody's approval. */
export const isAutomatic = ({ prompt_slots }: AgentRecord): boolean =>
  recordOf(prompt_slots['schedule'])['execution_mode'] === 'full_auto';

/** Three mails to the first contact, and two to a second one if there is. */
export function writeSteps(
  member: Pick<PoolMember, 'id'>,
  agent: AgentRecord,
  company: ProspectCompany,
  from: number,
): StoredStep[] {
  const isReleased = isAutomatic(agent);
  const { sender_name } = recordOf(agent.prompt_slots['sender']);
  const sender = typeof sender_name === 'string' && sender_name ? sender_name : 'Lin Zhiyuan';
  const templates = templatesOf(agent);
  const written = letters(company).slice(0, templates.length || undefined);
  const write = (contact: KeyContact, order: number) => {
    const begin = nextAtWork(agent, from + order * DAY + MINUTE);
    return written.slice(0, order ? 2 : 3).map((letter, index): StoredStep => {
      const first = contact.name.split(' ')[0] || 'there';
      const template = templates[index];
      return {
        id: 0,
        step_key: `mail-${order + 1}-${index + 1}`,
        sequence_no: index + 1,
        status: isReleased || index ? 'PENDING' : 'AWAITING_APPROVAL',
        is_approved: isReleased,
        is_released: isReleased,
        scheduled_at: new Date(nextAtWork(agent, begin + index * 3 * DAY)).toISOString(),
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

export function digestOf(steps: readonly StoredStep[]): StoredPlan['daily_digest'] {
  const [first] = steps;
  if (!first) return {};
  const { contact_name, contact_title, contact_email } = first;
  const reader = contact_name ? ` ${contact_name}（${contact_title}）` : ` ${contact_email} `;
  return {
    今日: `已排好给${reader}的第 1 封开发信，等对方打开后再决定下一步。`,
    策略: `先用一个具体问题开场，${steps.length} 封邮件分布在一周内，收到回复就停下来交给你。`,
  };
}
