/** The `ref` of what tells a refusal: it may stand where its dialog has to be scrolled to. */
export const comeIntoView = (line: HTMLElement | null) => line?.scrollIntoView?.({ block: 'nearest' });
