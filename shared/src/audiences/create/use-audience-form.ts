import { useEffect, useState } from 'react';
import type { AcquisitionAgent } from '@/agents/model/record';
import { defineDraft } from '@/core/auth/define-draft';
import { conditionsOf, EMPTY_FORM, type AudienceForm } from './audience-form';

/** By the audience that is copied, and `new`. */
const useBegunAudience = defineDraft<AudienceForm>('audience', (form) => form);
const nameOf = (copyFrom: AcquisitionAgent | undefined) => copyFrom?.id ?? 'new';

/** Whether the device has told what had been begun: only then can the form be drawn. */
export const useIsBegunKnown = (copyFrom: AcquisitionAgent | undefined): boolean =>
  useBegunAudience(nameOf(copyFrom)).isLoaded;

/** Gives what has been written by now for an audience that copies none. */
export const useReadBegunAudience = () => useBegunAudience('new').read;

const asNew = (copyFrom: AcquisitionAgent | undefined) => ({
  isFound: false,
  form: { ...EMPTY_FORM, ...(copyFrom && conditionsOf(copyFrom)) },
});

/** What is written for a new audience. It is kept from the first change on, until the audience is there. */
export function useAudienceForm(copyFrom: AcquisitionAgent | undefined, isStarting: boolean) {
  const { value: kept, read, save, discard } = useBegunAudience(nameOf(copyFrom));
  /** As it was when nobody had written in it here: found on the device, or new. */
  const [first, setFirst] = useState(() => {
    const begun = read();
    // An older version may have kept fewer fields.
    return begun ? { isFound: true, form: { ...EMPTY_FORM, ...begun } } : asNew(copyFrom);
  });
  const [form, setForm] = useState(first.form);
  useEffect(() => {
    if (form !== first.form) save(form);
  }, [save, form, first]);

  // Its audience was still being made when the page was left and opened again, or was made in another window.
  if (first.isFound && !kept && !isStarting && form === first.form) {
    const next = asNew(copyFrom);
    setFirst(next);
    setForm(next.form);
  }
  return {
    form,
    setForm,
    /** The audience exists. Its conditions stay on the screen until the page closes, and are no longer kept on the device. */
    finish: () => {
      setFirst({ isFound: false, form });
      discard();
    },
  };
}
