import {
  EMPTY,
  formatTendataAmount,
  formatTendataArrayField,
  formatTendataDate,
  formatTendataNumberWithUnit,
  formatTendataParty,
  formatTendataWeightKg,
  getTendataExportLocation,
  getTendataProcurementLocation,
} from '@/design/values/customs-record';
import type { TendataRecord } from '@/conversation/results/customs-record';

export interface Column {
  title: string;
  /** In px; the one without takes what the others leave. */
  width: number | null;
  isRight?: true;
  /** Breaks long numbers and names anywhere. */
  isLong?: true;
  cell(record: TendataRecord): string;
}

const isChinese = ({ database }: TendataRecord): boolean => database?.toLowerCase() === 'china';
const long = (title: string, width: number, cell: Column['cell']): Column => ({
  title,
  width,
  isLong: true,
  cell,
});
const right = (title: string, width: number, cell: Column['cell']): Column => ({
  title,
  width,
  isRight: true,
  cell,
});

export const GOODS = 2;
export const COLUMNS: readonly Column[] = [
  { title: '日期', width: 97, cell: ({ date }) => formatTendataDate(date) },
  { title: 'HS CODE', width: 88, cell: ({ hsCode }) => formatTendataArrayField(hsCode) },
  { title: '货物描述', width: null, cell: ({ goodsDesc }) => formatTendataArrayField(goodsDesc) },
  { title: '出口商', width: 140, cell: ({ exporter }) => formatTendataParty(exporter) },
  { title: '出口地', width: 78, cell: getTendataExportLocation },
  { title: '采购商', width: 140, cell: ({ importer }) => formatTendataParty(importer) },
  { title: '采购地', width: 78, cell: getTendataProcurementLocation },
  right('金额（$）', 89, ({ sumOfUsd }) => formatTendataAmount(sumOfUsd).replace(/^\$/, '')),
  long('数据源', 92, ({ database }) => formatTendataParty(database)),
  long('提单号', 110, ({ billNo }) => formatTendataParty(billNo)),
  long('关单号', 110, ({ declarationNo }) => formatTendataParty(declarationNo)),
  long('生产商', 130, ({ producer }) => formatTendataParty(producer)),
  long('产品标签', 160, ({ productTag }) => formatTendataArrayField(productTag)),
  right('总重量（KG）', 110, ({ weight }) => formatTendataWeightKg(weight)),
  right('成交数量', 150, ({ quantity, quantityUnit }) => formatTendataNumberWithUnit(quantity, quantityUnit)),
  long('起运港', 180, ({ portOfDeparture }) => formatTendataParty(portOfDeparture)),
  long('目的港', 180, ({ portOfArrival }) => formatTendataParty(portOfArrival)),
  long('运输方式', 120, ({ transportType }) => formatTendataParty(transportType)),
  right('成交数量（CN数据源）', 150, (record) =>
    isChinese(record) ? formatTendataNumberWithUnit(record.qty2, record.qtyUnit2) : EMPTY,
  ),
  long('贸易方式（CN数据源）', 160, (record) =>
    isChinese(record) ? formatTendataParty(record.customsRegime) : EMPTY,
  ),
];

const GAP = 12;
const NARROWEST_GOODS = 140;
const FIXED = COLUMNS.reduce((sum, { width }) => sum + (width ?? 0), 0) + (COLUMNS.length - 1) * GAP;
/** A narrower table scrolls sideways. */
export const TENDATA_TABLE_MIN_WIDTH = FIXED + NARROWEST_GOODS;

/** For `grid-template-columns`; the goods take what a wide table leaves. */
export const GRID_COLUMNS = COLUMNS.map(({ width }) =>
  width === null ? `minmax(${NARROWEST_GOODS}px, 1fr)` : `${width}px`,
).join(' ');
