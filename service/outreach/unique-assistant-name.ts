import { agents } from '../agents/seed';
import type { Call } from '../core';

/** Makes a name unique among the caller's assistants by appending a number: "… 2". */
export function uniqueAssistantName({ world, me }: Call, base: string): string {
  const taken = new Set(world.ownedBy(agents, me).map(({ name }) => name));
  for (let number = 1; ; number += 1) {
    const name = number > 1 ? `${base} ${number}` : base;
    if (!taken.has(name)) return name;
  }
}
