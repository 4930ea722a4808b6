/**
 * A mail written by the user. Stored as "Subject: …", an empty line and the text; without a subject only the text.
 */
interface OutreachSourceTemplateParts {
  subject: string;
  body: string;
}

/** Removes empty lines around the text, but keeps spaces at its end: they may belong to a subject that is still being typed. */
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

/** For HTML, only the text between the tags counts. */
export function templateSourceBodyIsBlank(body: string): boolean {
  const text = body.trim();
  return !(/<\s*\w/.test(text) ? text.replace(/<[^>]*>/g, ' ').trim() : text);
}
