import type { ChatInterrupt } from '@/conversation/types';
import type { CustomsRecord, ProspectCompany } from '../../prospects/records';
import type { FrameData, Outcome, TimedFrame } from '../records';

/** Sizes of text pieces and the pauses between them. Fixed, so that the same text always arrives in the same pieces. */
const PIECE_SIZES = [3, 1, 5, 2, 6, 4, 2, 3, 5, 1, 4];
const PAUSES = [24, 41, 33, 57, 20, 47, 29, 38];

export interface Card {
  id: number;
  user_id: string;
  title: string;
}

/** The result data that an answer ends with. */
export interface AnswerResult {
  intent?: string[];
  kb_used?: boolean;
  /** Companies for a follow-up action. */
  batch?: { id: number; display_name: string }[];
  /** Companies that were found outside of a list or that were checked. */
  companies?: ProspectCompany[];
}

/** Builds all frames of an answer in advance, each with its time. */
export class Reply {
  readonly frames: TimedFrame[] = [];
  protected at = 0;
  private pieceCount = 0;

  constructor(
    readonly mid: number,
    readonly chat_id: number,
    /** ISO time of the answer's start. */
    readonly time: string,
    /** Seconds of work before the question that was just answered. */
    private readonly secondsWorkedBefore = 0,
    /** The number of questions that the answer has asked before. */
    private readonly questionsBefore = 0,
  ) {}

  wait(ms: number): this {
    this.at += ms;
    return this;
  }

  /** Continues no earlier than this many milliseconds after the answer's start. */
  until(ms: number): this {
    this.at = Math.max(this.at, ms);
    return this;
  }

  send(data: FrameData, outcome?: Outcome): this {
    this.frames.push({ at: this.at, data, ...(outcome ? { outcome } : {}) });
    return this;
  }

  /** Sends a text a few characters at a time. */
  protected write(type: 'i' | 'f' | 't' | 'rc', text: string): this {
    const characters = Array.from(text);
    for (let from = 0; from < characters.length; this.pieceCount += 1) {
      const size = PIECE_SIZES[this.pieceCount % PIECE_SIZES.length] ?? 1;
      this.wait(PAUSES[this.pieceCount % PAUSES.length] ?? 1);
      this.send({ type, mid: this.mid, v: characters.slice(from, from + size).join('') });
      from += size;
    }
    return this;
  }

  /** One step of the work: its title and progress lines. */
  step(title: string, progress: string[] = []): this {
    this.write('i', `${title}\n`);
    for (const line of progress) this.write('i', `${line}\n`).wait(320);
    return this.write('i', '---\n').wait(120);
  }

  /** Ends the list of steps. */
  endSteps(): this {
    return this.write('i', '+++');
  }

  /** Adds text to the steps as it is. */
  note(text: string): this {
    return this.write('i', text);
  }

  tool(text: string): this {
    return this.write('t', text);
  }

  say(markdown: string): this {
    return this.write('f', markdown);
  }

  customs(company_name: string, records: CustomsRecord[]): this {
    const { mid, chat_id: cid } = this;
    return this.send({ type: 'tendata', mid, cid, company_name, v: records }).wait(400);
  }

  openList({ id, user_id, title }: Card, discover_params = {}, outcome?: Outcome): this {
    const { mid, chat_id: cid, time } = this;
    const status = '进行中';
    const dates = { created_at: time, updated_at: time };
    const v = { id, user_id, title, type: 'prospect', discover_params, status, ...dates };
    return this.send({ type: 'chat_card', mid, cid, v }, outcome);
  }
  closeList({ id, title }: Card, outcome?: Outcome): this {
    const { mid, chat_id: cid } = this;
    return this.send({ type: 'chat_card_update', mid, cid, v: { id, title, status: '已完成' } }, outcome);
  }

  company(company: ProspectCompany): this {
    const { mid, chat_id: cid, time } = this;
    const { id, user_id, display_name } = company;
    const title = `${display_name} 分析`;
    const v = { id, user_id, display_name, title, status: '已完成', created_at: time, updated_at: time };
    return this.send({ type: 'company_basic', mid, cid, v }, { companies: [company] });
  }

  report(report_key: string, report_name: string, markdown: string): this {
    return this.write('rc', markdown).send(
      { type: 'rc_done', mid: this.mid, report_key, report_name },
      { report: { key: report_key, name: report_name, markdown } },
    );
  }

  /** Asks the user; the answer continues once the question is answered. */
  ask(interrupt: ChatInterrupt): this {
    this.wait(150);
    const interrupted_at = new Date(Date.parse(this.time) + this.at).toISOString();
    const thinking_seconds = this.secondsWorkedBefore + Math.round(this.at / 1000);
    return this.send({
      type: 'interrupt',
      mid: this.mid,
      v: { ...interrupt, interrupted_at, thinking_seconds },
    });
  }

  /** Asks the user within the steps. */
  askInSteps(title: string, interrupt: ChatInterrupt): this {
    return this.note(`${title}\n<interrupt index=${this.questionsBefore} />\n`).ask(interrupt);
  }

  /** Ends with an error; the text replaces the answer. */
  fail(type: 'e' | 'violation', text: string): this {
    return this.wait(300).send({ type, mid: this.mid, v: text });
  }

  chargePoints(points_details: NonNullable<Outcome['points']>, more: Outcome = {}): this {
    const total_points = String(points_details.reduce((sum, { points }) => sum + points, 0));
    // The client shows the details as changes of the balance.
    const changes = points_details.map(({ title, points }) => ({ title, points: -points }));
    return this.send(
      { type: 'credit', v: { message_id: this.mid, total_points, points_details: changes } },
      { points: points_details, ...more },
    );
  }

  /** Applies an outcome at this point without sending text. */
  applyOutcome(outcome: Outcome): this {
    return this.send({ type: 'f', mid: this.mid, v: '' }, outcome);
  }

  /** Ends the turn; no frames can follow. */
  end({ batch, companies, ...more }: AnswerResult = {}): TimedFrame[] {
    const named = batch?.map(({ id, display_name }) => ({ id, display_name }));
    const outcome = { ...(named ? { batch: named } : {}), ...(companies ? { companies } : {}) };
    this.wait(60).send({ done: true, mid: this.mid, ...more }, outcome);
    this.wait(30).send({ close: true });
    return this.frames;
  }
}
