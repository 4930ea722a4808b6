import { changesOf } from '@/platform/changes-of';
import type { DeepPartial } from '@/platform/deep-patch';

interface FormFields<Slots> {
  name: string;
  avatar_url?: string | null;
  description?: string | null;
  prompt_slots: Slots;
}

/** Builds the request that saves the agent editor's form. */
export const toUpdateRequest = <Slots>(form: FormFields<Slots>) => ({
  name: form.name.trim(),
  avatar_url: form.avatar_url ?? null,
  description: form.description?.trim() ?? '',
  prompt_slots: form.prompt_slots,
});

/** Three levels: the service merges the sections of `prompt_slots`, whose fields are sent as a whole. */
const DEPTH = 3;
/** Builds the request that saves only what differs, since another device may be changing the rest. */
export const toChangeRequest = <Slots extends object>(
  now: FormFields<Slots>,
  stored: FormFields<Slots>,
): DeepPartial<ReturnType<typeof toUpdateRequest<Slots>>> =>
  changesOf(toUpdateRequest(now), toUpdateRequest(stored), DEPTH);
