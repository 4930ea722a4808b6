/** A `ref` callback that scrolls to an error message when it appears. */
export const scrollIntoViewRef = (element: HTMLElement | null) =>
  element?.scrollIntoView?.({ block: 'nearest' });

/** Scrolls to the first invalid field after the next render. */
export const scrollToFirstError = (form: HTMLElement | null) =>
  requestAnimationFrame(() =>
    form?.querySelector('[role=alert],[aria-invalid=true]')?.scrollIntoView?.({ block: 'center' }),
  );
