/** The `ref` of what tells a refusal: it may stand where its dialog has to be scrolled to. */
export const comeIntoView = (line: HTMLElement | null) => line?.scrollIntoView?.({ block: 'nearest' });

/** Once a refused form is drawn: to the first field that it finds wrong. */
export const showFirstProblem = (form: HTMLElement | null) =>
  requestAnimationFrame(() =>
    form?.querySelector('[role=alert],[aria-invalid=true]')?.scrollIntoView?.({ block: 'center' }),
  );
