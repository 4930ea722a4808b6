import type { AudienceForm } from './audience-form';

/** What has been begun stays while the user looks elsewhere, and goes with their session. */
const begun = new WeakMap<object, Map<number | null, AudienceForm>>();

/** The unfinished forms of a session: one for each audience that is copied, and the one without (`null`). */
export function begunForms(session: object): Map<number | null, AudienceForm> {
  const forms = begun.get(session) ?? new Map<number | null, AudienceForm>();
  begun.set(session, forms);
  return forms;
}
