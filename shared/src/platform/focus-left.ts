interface BlurEvent {
  currentTarget: Element;
  relatedTarget: EventTarget | null;
}

/** For `onBlur` of a group: whether the focus moved to another element of the page, and not just to another window. */
export const hasFocusLeft = ({ currentTarget, relatedTarget }: BlurEvent): boolean =>
  !currentTarget.contains(relatedTarget as Node | null) && !currentTarget.contains(document.activeElement);
