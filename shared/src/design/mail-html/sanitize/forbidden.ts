/** Elements and attributes removed from all untrusted HTML, such as mails and diagram labels. */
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
  // Popovers and commands use the browser's top layer and could cover the whole page.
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
