import { isRecord } from '@/platform/is-record';

/** What is wrong with the fields of a refused change; the text may be empty. */
export type ProspectFieldErrors = Readonly<Record<string, string>>;

const plain = (value: unknown): string =>
  typeof value === 'string' || typeof value === 'number' ? String(value).trim() : '';

function entriesOf(fields: unknown): [name: string, message: string][] {
  if (Array.isArray(fields))
    return fields.map((entry: unknown) =>
      isRecord(entry) ? [plain(entry['field']), plain(entry['message'])] : [plain(entry), ''],
    );
  return isRecord(fields)
    ? Object.entries(fields).map(([name, message]) => [name.trim(), plain(message)])
    : [];
}

/** Reads them from the body of the refusal, where they stand as names, as records or as one record. */
export function readProspectFieldErrors(body: unknown): ProspectFieldErrors | undefined {
  const details = isRecord(body) ? body['details'] : undefined;
  const named = entriesOf(isRecord(details) ? details['fields'] : undefined).filter(([name]) => name);
  return named.length ? Object.fromEntries(named) : undefined;
}
