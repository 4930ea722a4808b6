/** A mail as the user wrote it: "Subject: …", an empty line, the text. Without a subject the text alone. */
export interface OutreachSourceTemplateParts {
  subject: string;
  body: string;
}

/** Blanks at the end of the last line belong to the text. */
export function storedSourceTemplate(text: string | null | undefined): string | undefined {
  const template = text ?? '';
  return template.trim() ? template.trimStart().replace(/[\r\n]+$/, '') : undefined;
}

export function parseEmailSourceTemplate(text: string | null | undefined): OutreachSourceTemplateParts {
  const template = storedSourceTemplate(text) ?? '';
  const [first = '', ...lines] = template.split(/\r?\n/);
  if (!/^subject:/i.test(first)) return { subject: '', body: template };
  return { subject: first.replace(/^subject:\s?/i, ''), body: lines.join('\n').replace(/^\n+/, '') };
}

export function formatEmailSourceTemplate(subject: string, body: string): string {
  const text = body.trim();
  if (!subject.trim()) return text;
  return text ? `Subject: ${subject}\n\n${text}` : `Subject: ${subject}`;
}

/** A text may be HTML; then only what stands between its tags counts. */
export function templateSourceBodyIsBlank(body: string): boolean {
  const text = body.trim();
  return !(/<\s*\w/.test(text) ? text.replace(/<[^>]*>/g, ' ').trim() : text);
}
