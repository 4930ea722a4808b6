import { isRecord } from '@/platform/is-record';

type Json = Record<string, unknown>;

interface AnalysisRow {
  label: string;
  value: string;
  /** Not displayed. */
  evidence?: string;
}
export type AnalysisBlock =
  | { type: 'text'; title: string; data: string }
  | { type: 'list'; title: string; data: AnalysisRow[] };

/** The assistant's analysis of a company; has at least one block or fact. */
export type CompanyAiAnalysis =
  | { mode: 'blocks'; blocks: AnalysisBlock[] }
  | { mode: 'facts'; entries: [name: string, value: unknown][] };

const isText = (value: unknown): value is string => typeof value === 'string';

/** The record may be nested in a field of the same name. */
function unwrapAdditionalInfoObject(info: Json): Json {
  const inner = info['additional_info'];
  return isRecord(inner) ? inner : info;
}

function readRow(raw: unknown): AnalysisRow[] {
  if (!isRecord(raw) || !isText(raw['label']) || !isText(raw['value'])) return [];
  const { label, value, evidence } = raw;
  return [{ label, value, ...(isText(evidence) && evidence.trim() && { evidence: evidence.trim() }) }];
}

function readBlock(raw: unknown): AnalysisBlock[] {
  if (!isRecord(raw) || !isText(raw['title'])) return [];
  const { type, title, data } = raw;
  if (type === 'text' && isText(data)) return [{ type, title, data }];
  const rows = type === 'list' && Array.isArray(data) ? data.flatMap(readRow) : [];
  return rows.length ? [{ type: 'list', title, data: rows }] : [];
}

/** Parses the additional info of a chat link, a record or JSON text; empty if it is neither. */
export function readAdditionalInfo(raw: unknown): Json {
  let info = raw;
  if (isText(raw)) {
    try {
      info = JSON.parse(raw);
    } catch {
      return {};
    }
  }
  return isRecord(info) ? unwrapAdditionalInfoObject(info) : {};
}

/** Returns null if there is no analysis. */
export function parseAiAnalysisFromAdditionalInfo(raw: unknown): CompanyAiAnalysis | null {
  const { blocks, facts } = readAdditionalInfo(raw);
  const readable = Array.isArray(blocks) ? blocks.flatMap(readBlock) : [];
  if (readable.length) return { mode: 'blocks', blocks: readable };
  const entries = isRecord(facts) ? Object.entries(facts) : [];
  return entries.length ? { mode: 'facts', entries } : null;
}

export function factValueToMarkdown(value: unknown): string {
  if (typeof value === 'string') return value;
  return value === null ? '' : (JSON.stringify(value, null, 2) ?? '');
}
