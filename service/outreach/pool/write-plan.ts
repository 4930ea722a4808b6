import type { AgentRecord } from '../../agents/records';
import { DAY, escapeHtml, MINUTE, recordOrEmpty } from '../../core';
import type { KeyContact, ProspectCompany } from '../../prospects/records';
import type { Trade } from '../../trade/trade';
import type { PoolMember, StoredStep } from '../records';
import { pointsOf, templatesOf, type Template } from '../config/template';
import { mailTexts, writeMail } from '../texts/first-mails';
import { paragraphsToHtml, type MailDraft } from '../texts/mail-parts';
import { nextWorkTime } from '../work-hours';
import { reachableContacts } from './reachable-contacts';
import { picturesOfAgent, signatureOfAgent } from './sender';

/** Fills in the placeholders of a template and adds the sender's name. */
function fromTemplate(
  { subject, html }: Template,
  values: Readonly<Record<string, string>>,
  sender: string,
): Partial<MailDraft> {
  const fill = (text: string, change = (value: string) => value) =>
    text.replaceAll(/\{(name|company_name)\}/g, (_, word: string) => change(values[word] ?? ''));
  return {
    ...(subject ? { subject: fill(subject) } : {}),
    full_text: fill(html, escapeHtml) + paragraphsToHtml([sender]),
  };
}

/** Whether the assistant sends mails without approval. */
export const isAutomatic = ({ prompt_slots }: AgentRecord): boolean =>
  recordOrEmpty(prompt_slots['schedule'])['execution_mode'] === 'full_auto';

/** Whether mails can name the user's goods and end with a name. The user's own templates need not. */
export const canWriteMails = (agent: Pick<AgentRecord, 'prompt_slots'>, trade: Trade): boolean =>
  templatesOf(agent).length > 0 || (!trade.isUnknown && signatureOfAgent(agent, trade) !== '');

/** Writes three mails to the first contact and two to the second one, if any. */
export function writeSteps(
  member: Pick<PoolMember, 'id'>,
  agent: AgentRecord,
  company: ProspectCompany,
  from: number,
  trade: Trade,
): StoredStep[] {
  const isReleased = isAutomatic(agent);
  const signature = signatureOfAgent(agent, trade);
  const templates = templatesOf(agent);
  const points = pointsOf(agent);
  const write = (contact: KeyContact, order: number) => {
    let due = nextWorkTime(agent, from + MINUTE) + order * DAY;
    const standard = mailTexts(company.display_name, trade);
    const length = templates.length || points.length || standard.length;
    const texts = Array.from({ length }, (_, index) => standard[index] ?? standard.at(-1)!);
    return texts.slice(0, order ? 2 : undefined).map((letter, index): StoredStep => {
      const first = contact.name.split(' ')[0] || 'there';
      const template = templates[index];
      // A weekend also delays the mails that follow.
      due = nextWorkTime(agent, due + (index ? 3 * DAY : 0));
      const mail = {
        ...writeMail(contact.name, letter.subject, [...letter.lines, ...(points[index] ?? [])], signature),
        ...(template
          ? fromTemplate(template, { name: first, company_name: company.display_name }, signature)
          : {}),
      };
      return {
        id: 0,
        step_key: `mail-${order + 1}-${index + 1}`,
        sequence_no: index + 1,
        status: isReleased ? 'PENDING' : 'AWAITING_APPROVAL',
        is_approved: isReleased,
        is_released: isReleased,
        scheduled_at: new Date(due).toISOString(),
        executed_at: null,
        send_now_since: null,
        contact_id: contact.contact_uid,
        contact_name: contact.name,
        contact_title: contact.title,
        contact_email: contact.email,
        subject: mail.subject,
        full_text: mail.full_text + picturesOfAgent(agent),
        rationale: letter.rationale,
      };
    });
  };
  return reachableContacts(company)
    .slice(0, 2)
    .flatMap(write)
    .toSorted((a, b) => a.scheduled_at.localeCompare(b.scheduled_at))
    .map((step, index) => ({ ...step, id: member.id * 10 + index + 1 }));
}
