import { agents } from '../agents/seed';
import type { Call } from '../core/call';

/** A name that none of the caller's assistants has yet: the second one is "… 2". */
export function freeName({ world, me }: Call, wanted: string): string {
  const taken = new Set(
    world
      .get(agents)
      .filter(({ user_id }) => user_id === me)
      .map(({ name }) => name),
  );
  for (let number = 1; ; number += 1) {
    const name = number > 1 ? `${wanted} ${number}` : wanted;
    if (!taken.has(name)) return name;
  }
}
