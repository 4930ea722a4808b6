import type { Reply } from '../../../../../service/chat/answer/reply';
import type { ScriptInput } from '../../../../../service/chat/work/script';
import { DAY } from '../../../../../service/core/clock';
import type { World } from '../../../../../service/core/world';
import { members, poolOf } from '../../../../../service/outreach/pool/members';
import {
  addReview,
  companyNameOf,
  findHandoffReview,
  handoffReview,
  reviews,
} from '../../../../../service/outreach/pool/reviews';
import { isOpen } from '../../../../../service/outreach/pool/status';
import { revisePlan, revisionScript } from '../../../../../service/outreach/pool/revise-plan';
import type { PlanRevision, StoredStep } from '../../../../../service/outreach/records';

/** The mails by key, with their company. */
export const MAILS = { N1: 'North', N2: 'North', S1: 'South', S2: 'South' } as const;
export type Mail = keyof typeof MAILS;
export type Company = (typeof MAILS)[Mail];
export const MAIL_KEYS = Object.keys(MAILS) as Mail[];
export const mailsOf = (company: Company): Mail[] => MAIL_KEYS.filter((key) => MAILS[key] === company);

export interface MailTexts {
  subject: string;
  body: string;
  rationale: string;
}
const textOfHtml = (html: string) => html.replaceAll(/<[^>]+>/g, '').trim();

/**
 * Reduces an assistant's pool at the service to two companies with two mails each. Those of North await approval, those of South are
 * approved.
 */
export function planMails(world: World, agentId: number) {
  const [north, south] = poolOf(world, agentId).filter(
    ({ plan }) => plan?.kind === 'step' && plan.steps.some(({ status }) => status === 'AWAITING_APPROVAL'),
  );
  if (!north?.plan || !south?.plan) throw new Error('two companies with mails are needed');
  world.set(members, [north, south]);
  world.set(reviews, []);

  /** Counts the texts that the assistant has written; each names its number. */
  let version = 0;
  const write = (key: Mail) => {
    version += 1;
    return {
      subject: `${key} v${version}.`,
      full_text: `<p>Text v${version}.</p>`,
      rationale: `reason v${version}.`,
    };
  };
  const [sample] = north.plan.steps;
  const createMail = (key: Mail, days: number): StoredStep => ({
    ...sample!,
    id: 9001 + MAIL_KEYS.indexOf(key),
    step_key: key,
    status: MAILS[key] === 'South' ? 'PENDING' : 'AWAITING_APPROVAL',
    is_approved: MAILS[key] === 'South',
    send_now_since: null,
    contact_id: MAILS[key],
    contact_name: key,
    scheduled_at: new Date(Date.now() + days * DAY).toISOString(),
    ...write(key),
  });
  north.plan.steps = [createMail('N1', 1), createMail('N2', 4)];
  south.plan.steps = [createMail('S1', 0.1), createMail('S2', 4)];

  const memberOf = (company: Company) => (company === 'North' ? north : south);
  const stepOf = (key: Mail): StoredStep =>
    memberOf(MAILS[key]).plan!.steps.find(({ step_key }) => step_key === key)!;
  return {
    memberOf,
    stepOf,
    nameOf: (company: Company) => companyNameOf(world, memberOf(company)),
    /** Whether the first mail to this company still waits. */
    isOvertaking(key: Mail): boolean {
      const first = stepOf(mailsOf(MAILS[key])[0]!);
      return first.step_key !== key && isOpen(first) && first.send_now_since === null;
    },
    isAwaiting: (key: Mail) => stepOf(key).status === 'AWAITING_APPROVAL',
    textsOf(key: Mail): MailTexts {
      const { subject, full_text, rationale } = stepOf(key);
      return { subject: subject.trim(), body: textOfHtml(full_text), rationale };
    },
    rewrite: (key: Mail) => void Object.assign(stepOf(key), write(key)),
    /** The assistant carries out what the user asks for in North's chat. */
    revise(text: string): void {
      const reply = {
        step: () => reply,
        endSteps: () => reply,
        say: () => reply,
        applyOutcome: ({ revisions }: { revisions: PlanRevision[] }) =>
          revisions.forEach((revision) => revisePlan(world, revision)),
      };
      revisionScript(world, `mission ${north.id}`)(reply as unknown as Reply, { text } as ScriptInput);
    },
    /** The summary of North's reply, once it has replied. */
    reply: () => findHandoffReview(world, north)?.summary,
    letNorthReply: () => addReview(world, handoffReview(world, north)),
  };
}
export type PlannedMails = ReturnType<typeof planMails>;
