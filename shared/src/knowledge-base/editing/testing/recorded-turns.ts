import type { World } from '../../../../../service/core/world';
import { listen } from '../../../../../service/knowledge-base/editing/listeners';
import { editSessions } from '../../../../../service/knowledge-base/editing/records';

/** A request and what became of it. */
interface Turn {
  session: string;
  text: string;
  isSaved: boolean;
  /** Why it ended; undefined while it is running. */
  end: string | undefined;
}
interface Frame {
  type?: string;
  status?: string;
  event?: { type: string; data: { content: { text: string }[]; reason: { kind: string } } };
}

function turnsOf(session: string, frames: readonly Frame[]): Turn[] {
  const turns: Turn[] = [];
  for (const { type, status, event } of frames) {
    const last = turns.at(-1);
    if (event?.type === 'user/message')
      turns.push({ session, text: event.data.content[0]?.text ?? '', isSaved: false, end: undefined });
    else if (type === 'edit.commit' && last && status === 'committed') last.isSaved = true;
    else if (event?.type === 'turn/end' && last) last.end = event.data.reason.kind;
  }
  return turns;
}

/** Records the turns of all conversations, also after a conversation was replaced. */
export function recordTurns(world: World) {
  const framesBySession = new Map<string, readonly Frame[]>();
  return {
    /** To be called before each request, so that new conversations are recorded from their start. */
    followNewSessions(): void {
      for (const { id } of world.get(editSessions))
        if (!framesBySession.has(id)) framesBySession.set(id, listen(world, id).listener.frames);
    },
    turns: (): Turn[] => [...framesBySession].flatMap(([id, frames]) => turnsOf(id, frames)),
  };
}
