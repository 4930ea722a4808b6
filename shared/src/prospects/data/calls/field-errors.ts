import { isRecord } from '@/platform/is-record';

/** Error messages by field name for a rejected change; a message may be empty. */
export type ProspectFieldErrors = Readonly<Record<string, string>>;

const trimmedString = (value: unknown): string =>
  typeof value === 'string' || typeof value === 'number' ? String(value).trim() : '';

function entriesOf(fields: unknown): [name: string, message: string][] {
  if (Array.isArray(fields))
    return fields.map((entry: unknown) =>
      isRecord(entry)
        ? [trimmedString(entry['field']), trimmedString(entry['message'])]
        : [trimmedString(entry), ''],
    );
  return isRecord(fields)
    ? Object.entries(fields).map(([name, message]) => [name.trim(), trimmedString(message)])
    : [];
}

/**
 * Reads field errors from the body of a rejected request. The service sends names, a list of records or one record.
 */
export function readProspectFieldErrors(body: unknown): ProspectFieldErrors | undefined {
  const details = isRecord(body) ? body['details'] : undefined;
  const named = entriesOf(isRecord(details) ? details['fields'] : undefined).filter(([name]) => name);
  return named.length ? Object.fromEntries(named) : undefined;
}
