import { useEffect, useState } from 'react';
import type { AcquisitionAgent } from '@/agents/model/record';
import { defineDraft } from '@/core/auth/define-draft';
import { conditionsOf, EMPTY_FORM, type AudienceForm } from './audience-form';

/** Drafts by the id of the copied audience, or `new`. */
const useAudienceDraft = defineDraft<AudienceForm>('audience', (form) => form);
const draftName = (copyFrom: AcquisitionAgent | undefined) => copyFrom?.id ?? 'new';

/** Whether the stored draft has been loaded, which the form needs. */
export const useIsDraftLoaded = (copyFrom: AcquisitionAgent | undefined): boolean =>
  useAudienceDraft(draftName(copyFrom)).isLoaded;

/** Returns a function that reads the draft of an audience that is not a copy. */
export const useReadNewAudienceDraft = () => useAudienceDraft('new').read;

const initialForm = (copyFrom: AcquisitionAgent | undefined) => ({
  isRestored: false,
  form: { ...EMPTY_FORM, ...(copyFrom && conditionsOf(copyFrom)) },
});

/** The form state of a new audience, stored as a draft from the first change until the audience is created. */
export function useAudienceForm(copyFrom: AcquisitionAgent | undefined, isStarting: boolean) {
  const { value: storedDraft, read, save, discard } = useAudienceDraft(draftName(copyFrom));
  /** The form before any input on this page: the restored draft or the defaults. */
  const [initial, setInitial] = useState(() => {
    const draft = read();
    // A draft from an older version may have fewer fields.
    return draft ? { isRestored: true, form: { ...EMPTY_FORM, ...draft } } : initialForm(copyFrom);
  });
  const [form, setForm] = useState(initial.form);
  const hasInput = form !== initial.form;
  useEffect(() => {
    if (hasInput) save(form);
  }, [save, form, hasInput]);

  /** The audience was created in another window, or by a request that outlived the page. */
  const wasCreatedElsewhere = initial.isRestored && !storedDraft && !isStarting;
  if (wasCreatedElsewhere && !hasInput) {
    const next = initialForm(copyFrom);
    setInitial(next);
    setForm(next.form);
  }
  return {
    form,
    setForm,
    /** Deletes the draft after the audience was created; the form keeps its values until the page closes. */
    finish: () => {
      setInitial({ isRestored: false, form });
      discard();
    },
  };
}
