/** Whether the page can be closed without a confirmation. */
export const canClosePage = (): boolean =>
  window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
