/** Decides whether a text of the service can be shown to the user: short, plain Chinese. */

const MAX_COPY_LENGTH = 80;

const INTERNAL_JARGON_PATTERN =
  /\b(?:temporal|supabase|unipile|imap|smtp|oauth|iap|sdk|sse|redis|postgres|sql|llm|langgraph|payload|json|api|https?|token|null|undefined|nan|push)\b/i;
const NOT_FOR_USERS = [
  /[\r\n\t]/,
  INTERNAL_JARGON_PATTERN,
  /traceback|exception|error:/i,
  /\bat\s+[\w$.<>]+\s*\(/i,
  /file\s+"/i,
  /[{}[\]]/,
  /\bhttps?:\/\//i,
  /\b[a-z][a-z0-9]*_\w+/i,
  /\d{3}/,
];

const count = (text: string, pattern: RegExp): number => text.match(pattern)?.length ?? 0;

export function isUserReadableText(value: unknown): value is string {
  if (typeof value !== 'string') return false;
  const text = value.trim();
  const chinese = count(text, /[\u3400-\u9fff]/g);
  return (
    chinese > 0 &&
    text.length <= MAX_COPY_LENGTH &&
    chinese >= count(text, /[a-z]/gi) &&
    !NOT_FOR_USERS.some((pattern) => pattern.test(text))
  );
}
