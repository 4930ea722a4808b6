/** What no HTML of others may bring into the client, a mail as little as a label in a diagram. */
export const FORBIDDEN: Readonly<{ FORBID_TAGS: string[]; FORBID_ATTR: string[] }> = {
  FORBID_TAGS: [
    'script',
    'style',
    'iframe',
    'form',
    'input',
    'object',
    'embed',
    'link',
    'meta',
    'base',
    'title',
  ],
  // Popovers and commands reach the browser's top layer, where no box holds them back from covering the page.
  FORBID_ATTR: [
    'srcdoc',
    'popover',
    'popovertarget',
    'popovertargetaction',
    'command',
    'commandfor',
    'autoplay',
  ],
};
