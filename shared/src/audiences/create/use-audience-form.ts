import { useEffect, useState } from 'react';
import type { AcquisitionAgent } from '@/agents/model/record';
import { defineDraft } from '@/core/auth/define-draft';
import { useIsMounted } from '@/platform/use-is-mounted';
import { conditionsOf, EMPTY_FORM, type AudienceForm } from './audience-form';

/** Drafts by the id of the copied audience, or `new`. */
const useAudienceDraft = defineDraft<AudienceForm>('audience', (form) => form);
const draftName = (copyFrom: AcquisitionAgent | undefined) => copyFrom?.id ?? 'new';

/** Whether the stored draft has been loaded, which the form needs. */
export const useIsDraftLoaded = (copyFrom: AcquisitionAgent | undefined): boolean =>
  useAudienceDraft(draftName(copyFrom)).isLoaded;

/** Returns a function that reads the draft of an audience that is not a copy. */
export const useReadNewAudienceDraft = () => useAudienceDraft('new').read;

/** The form state of a new audience, stored as a draft from the first change until the audience is created. */
export function useAudienceForm(copyFrom: AcquisitionAgent | undefined, isStarting: boolean) {
  const { value: storedDraft, read, save, discard } = useAudienceDraft(draftName(copyFrom));
  const restore = () => {
    const draft = read();
    // A draft from an older version may have fewer fields.
    return { draft, form: { ...EMPTY_FORM, ...(draft ?? (copyFrom && conditionsOf(copyFrom))) } };
  };
  /** The form before any input on this page: the restored draft or the defaults. */
  const [initial, setInitial] = useState(restore);
  const [form, setForm] = useState(initial.form);
  const hasInput = form !== initial.form;
  useEffect(() => {
    if (hasInput) save(form);
  }, [save, form, hasInput]);

  /** For example, the audience was created or a preset undone by a page that is closed now. */
  const isOutdated = initial.draft && initial.draft !== storedDraft && !isStarting;
  if (isOutdated && !hasInput) {
    const next = restore();
    setInitial(next);
    setForm(next.form);
  }
  const isMounted = useIsMounted();
  return {
    form,
    /** After the page was closed, changes the draft. */
    setForm: (change: (current: AudienceForm) => AudienceForm) =>
      isMounted() ? setForm(change) : save(change(read() ?? form)),
    /** Deletes the draft after the audience was created; the form keeps its values until the page closes. */
    finish: () => {
      setInitial({ draft: undefined, form });
      discard();
    },
  };
}
