import { findCard, isBoardShown, readMails, versionIn, type Shown, type ShownMails } from './mail-rows';
import { MAIL_KEYS, MAILS, mailsOf, type Mail, type MailTexts, type PlannedMails } from './planned-mails';

/** What a press, or the dialog that it opens, asks the user to agree to. */
export interface Question {
  keys: readonly Mail[];
  /** The mails are sent at once. */
  isImmediate: boolean;
  /** Whether they are depends on their ticks. */
  hasTicks?: true;
  /** It is about the companies that are ticked on the board. */
  isForTicked?: boolean;
  /** The user takes South over from the assistant. */
  isTakeover?: boolean;
}
interface AskedQuestion extends Question {
  /** The board showed then that North has replied. */
  seesReply: boolean;
}
interface Consent {
  keys: Mail[];
  isImmediate: boolean;
  /** What the user has read of the mails. */
  shown: ShownMails;
  /** North has replied, which the user did not know. */
  missesReply: boolean;
  /** It is for ticked companies, and no request has left the client since. */
  canUntick: boolean;
  at: number;
}
/** What the service has decided about a mail. */
interface Decision {
  isApproved: boolean;
  isSent: boolean;
}

const hasRead = (shown: Shown, { subject, body, rationale }: MailTexts): boolean =>
  'version' in shown
    ? // An approval restores the displayed text over a rewritten one, but not its rationale.
      [subject, rationale].some((text) => versionIn(text) === shown.version)
    : shown.subject === subject && shown.body === body;

/** Records what the user agrees to, and finds mails that the service approves or sends without that. */
export function recordConsents(mails: PlannedMails) {
  const consents: Consent[] = [];
  const problems: string[] = [];
  const reached = { approvals: 0, sendings: 0 };
  /** The question of the open dialog. */
  let asked: AskedQuestion | null = null;
  /** What the user has agreed to last; the "重试" of a notice repeats it. */
  let latest: AskedQuestion = { keys: [], isImmediate: false, seesReply: false };
  /** After the user has left the board, a notice can still repeat what he has seen there. */
  let lastShown: ShownMails = {};
  /**
   * The texts at the service when the client has checked them for the last batch or sending. Such requests cannot carry texts, so
   * that a mail which is rewritten on the way goes out as it is then.
   */
  let textsAtRequest: Partial<Record<Mail, MailTexts>> = {};
  /** The user has confirmed to take South over, and has not closed the dialog since. */
  let wantsTakeover = false;

  const readDecisions = () =>
    Object.fromEntries(
      MAIL_KEYS.map((key): [Mail, Decision] => {
        const { is_approved, send_now_since, status } = mails.stepOf(key);
        return [key, { isApproved: is_approved, isSent: send_now_since !== null || status === 'COMPLETED' }];
      }),
    ) as Record<Mail, Decision>;
  /** The decisions at the last check. */
  let decisions = readDecisions();

  function agree(question: AskedQuestion): void {
    latest = question;
    if (isBoardShown()) lastShown = readMails();
    consents.push({
      keys: [...question.keys],
      isImmediate: question.isImmediate,
      shown: { ...lastShown },
      missesReply: !question.seesReply && mails.reply() !== undefined,
      canUntick: question.isForTicked === true,
      at: Date.now(),
    });
  }

  /** Compares what the service has approved and sent since the last check with what the user has agreed to. */
  function check(): void {
    const before = decisions;
    decisions = readDecisions();
    for (const key of MAIL_KEYS) {
      const isApproved = decisions[key].isApproved && !before[key].isApproved;
      const isSent = decisions[key].isSent && !before[key].isSent;
      if (!isApproved && !isSent) continue;
      if (isApproved) reached.approvals += 1;
      if (isSent) reached.sendings += 1;
      const covering = consents.filter(
        ({ keys, isImmediate, missesReply }) =>
          keys.includes(key) && (isImmediate || !isSent) && !(missesReply && MAILS[key] === 'North'),
      );
      if (isSent && mails.isOvertaking(key)) problems.push(`sent before the first mail: ${key}`);
      const texts = mails.textsOf(key);
      const isKnown = ({ shown: { [key]: shown } }: Consent) =>
        shown
          ? [texts, textsAtRequest[key] ?? texts].some((one) => hasRead(shown, one))
          : // The confirmation of a sending does not show the mail; the user has read it before.
            isSent;
      const what = isSent ? 'sent at once' : 'approved';
      if (!covering.length) problems.push(`${what} without a yes: ${key}`);
      else if (!covering.some(isKnown))
        problems.push(
          `${what} unseen: ${key} says "${texts.subject} ${texts.body}", the screen said ${JSON.stringify(covering.at(-1)?.shown[key])}`,
        );
    }
  }

  return {
    given: consents,
    problems,
    reached,
    check,
    ask(question: Question): void {
      const reply = mails.reply();
      const seesReply = !!reply && !!findCard(mails.nameOf('North'))?.textContent?.includes(reply);
      asked = { ...question, seesReply };
    },
    /** The user agrees to what he was asked. */
    confirm(): void {
      if (!asked) return;
      agree(asked);
      wantsTakeover = !!asked.isTakeover;
      asked = null;
    },
    /** The user closes a dialog, also one that has stayed open because its action has failed. */
    decline(): void {
      wantsTakeover = false;
    },
    /** To be called when a takeover leaves the client. */
    checkTakeover(): void {
      if (!wantsTakeover) problems.push('taken over without a yes: South');
    },
    /** The user repeats what he has agreed to last, of which nothing was sent, but only for companies that are still ticked. */
    repeat(isImmediate: (key: Mail) => boolean, tickedMails: readonly Mail[]): void {
      const keys = latest.isForTicked ? latest.keys.filter((key) => tickedMails.includes(key)) : latest.keys;
      const failed = consents.at(-1);
      if (failed) failed.keys = [...keys];
      agree({ ...latest, keys, isImmediate: latest.hasTicks ? keys.some(isImmediate) : latest.isImmediate });
    },
    /** The user unticks companies that a batch has not sent yet. */
    untick(keys: readonly Mail[]): void {
      for (const consent of consents)
        if (consent.canUntick) consent.keys = consent.keys.filter((key) => !keys.includes(key));
    },
    /** To be called when a batch or a sending leaves the client, with the texts that it has checked last. */
    recordTexts(texts: typeof textsAtRequest): void {
      for (const consent of consents) consent.canUntick = false;
      textsAtRequest = texts;
    },
    /** Another device decides, to which this user need not agree. */
    decideElsewhere(decide: () => void): void {
      check();
      decide();
      decisions = readDecisions();
    },
    /** The user has read the mail on another device, so what this screen showed does not count. */
    readElsewhere(key: Mail): void {
      for (const { shown } of consents) delete shown[key];
    },
    /** What was to send this mail may send another one of its company. */
    extendToCompany(key: Mail): void {
      for (const { isImmediate, keys } of consents)
        if (isImmediate && keys.includes(key)) keys.push(...mailsOf(MAILS[key]));
    },
    /** Whether a mail was sent at once since the user has agreed to that. */
    isSentSince: ({ keys, isImmediate, at }: Consent): boolean =>
      isImmediate &&
      keys.some((key) => {
        const { send_now_since, executed_at } = mails.stepOf(key);
        return Date.parse(send_now_since ?? executed_at ?? '') >= at;
      }),
    /** Whether something has come of it: for each company, or for one if the dialog has named those without mails to send. */
    isDone({ keys, isImmediate }: Consent): boolean {
      const companies = [...new Set(keys.map((key) => MAILS[key]))];
      return isImmediate
        ? keys.some((key) => decisions[key].isSent)
        : companies.every((company) => mailsOf(company).some((key) => decisions[key].isApproved));
    },
  };
}
