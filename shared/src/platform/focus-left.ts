interface Blur {
  currentTarget: Element;
  relatedTarget: EventTarget | null;
}

/** For `onBlur` of a group: the user goes on to something else here. Another window in front leaves the focus where it is. */
export const hasFocusLeft = ({ currentTarget, relatedTarget }: Blur): boolean =>
  !currentTarget.contains(relatedTarget as Node | null) && !currentTarget.contains(document.activeElement);
