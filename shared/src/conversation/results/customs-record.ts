import {
  normalizeNullableNumberOrString,
  normalizeStringArrayOrNull,
  normalizeStringOrNull,
} from '@/design/values/customs-record';

/** A parsed customs record: all fields exist, empty ones are null. */
export interface TendataRecord {
  id: string;
  role: 'importer' | 'exporter';
  database: string | null;
  billNo: string | null;
  declarationNo: string | null;
  date: string | null;
  hsCode: string[] | null;
  goodsDesc: string[] | null;
  producer: string | null;
  productTag: string[] | null;
  weight: number | string | null;
  quantity: number | string | null;
  quantityUnit: string | null;
  portOfDeparture: string | null;
  portOfArrival: string | null;
  transportType: string | null;
  qty2: number | string | null;
  qtyUnit2: string | null;
  customsRegime: string | null;
  countryOfOrigin: string | null;
  countryOfDestination: string | null;
  placeOfOriginCn: string | null;
  placeOfDestinationCn: string | null;
  sumOfUsd: number | string | null;
  importer: string | null;
  exporter: string | null;
}

/** Parses a customs record. Returns null without an id or with an unknown role. */
export function normalizeTendataRecord(raw: unknown): TendataRecord | null {
  if (typeof raw !== 'object' || raw === null) return null;
  const fields = raw as Record<string, unknown>;
  const text = (name: string) => normalizeStringOrNull(fields[name]);
  const texts = (name: string) => normalizeStringArrayOrNull(fields[name]);
  const amount = (name: string) => normalizeNullableNumberOrString(fields[name]);

  const role = normalizeStringOrNull(fields['role'] || 'importer');
  const id = text('id');
  if (id === null || (role !== 'importer' && role !== 'exporter')) return null;
  return {
    id,
    role,
    database: text('database'),
    billNo: text('billNo'),
    declarationNo: text('declarationNo'),
    date: text('date'),
    hsCode: texts('hsCode'),
    goodsDesc: texts('goodsDesc'),
    producer: text('producer'),
    productTag: texts('productTag'),
    weight: amount('weight'),
    quantity: amount('quantity'),
    quantityUnit: text('quantityUnit'),
    portOfDeparture: text('portOfDeparture'),
    portOfArrival: text('portOfArrival'),
    transportType: text('transportType'),
    qty2: amount('qty2'),
    qtyUnit2: text('qtyUnit2'),
    customsRegime: text('customsRegime'),
    countryOfOrigin: text('countryOfOrigin'),
    countryOfDestination: text('countryOfDestination'),
    placeOfOriginCn: text('placeOfOriginCn'),
    placeOfDestinationCn: text('placeOfDestinationCn'),
    sumOfUsd: amount('sumOfUsd'),
    importer: text('importer'),
    exporter: text('exporter'),
  };
}
