import {
  EMPTY,
  formatTendataAmount,
  formatTendataArrayField,
  formatTendataDate,
  formatTendataNumberWithUnit,
  formatTendataText,
  formatTendataWeightKg,
  getTendataExportLocation,
  getTendataProcurementLocation,
} from '@/design/values/customs-record';
import type { TendataRecord } from '@/conversation/results/customs-record';

interface Column {
  title: string;
  width: number;
  /** Takes the remaining width. */
  grows?: true;
  isRight?: true;
  /** Long texts are cut; a press expands them. */
  isExpandable?: true;
  cell(record: TendataRecord): string;
}

const isChinese = ({ database }: TendataRecord): boolean => database?.toLowerCase() === 'china';
const right = (title: string, width: number, cell: Column['cell']): Column => ({
  title,
  width,
  isRight: true,
  cell,
});

export const TENDATA_COL_GAP = 12;

export const COLUMNS: readonly Column[] = [
  { title: '日期', width: 97, cell: ({ date }) => formatTendataDate(date) },
  { title: 'HS CODE', width: 88, cell: ({ hsCode }) => formatTendataArrayField(hsCode) },
  {
    title: '货物描述',
    width: 140,
    grows: true,
    isExpandable: true,
    cell: ({ goodsDesc }) => formatTendataArrayField(goodsDesc),
  },
  { title: '出口商', width: 140, cell: ({ exporter }) => formatTendataText(exporter) },
  { title: '出口地', width: 78, cell: getTendataExportLocation },
  { title: '采购商', width: 140, cell: ({ importer }) => formatTendataText(importer) },
  { title: '采购地', width: 78, cell: getTendataProcurementLocation },
  right('金额（$）', 89, ({ sumOfUsd }) => formatTendataAmount(sumOfUsd).replace(/^\$/, '')),
  { title: '数据源', width: 92, cell: ({ database }) => formatTendataText(database) },
  { title: '提单号', width: 110, cell: ({ billNo }) => formatTendataText(billNo) },
  { title: '关单号', width: 110, cell: ({ declarationNo }) => formatTendataText(declarationNo) },
  { title: '生产商', width: 130, cell: ({ producer }) => formatTendataText(producer) },
  { title: '产品标签', width: 160, cell: ({ productTag }) => formatTendataArrayField(productTag) },
  right('总重量（KG）', 110, ({ weight }) => formatTendataWeightKg(weight)),
  right('成交数量', 150, ({ quantity, quantityUnit }) => formatTendataNumberWithUnit(quantity, quantityUnit)),
  { title: '起运港', width: 180, cell: ({ portOfDeparture }) => formatTendataText(portOfDeparture) },
  { title: '目的港', width: 180, cell: ({ portOfArrival }) => formatTendataText(portOfArrival) },
  { title: '运输方式', width: 120, cell: ({ transportType }) => formatTendataText(transportType) },
  right('成交数量（CN数据源）', 150, (record) =>
    isChinese(record) ? formatTendataNumberWithUnit(record.qty2, record.qtyUnit2) : EMPTY,
  ),
  {
    title: '贸易方式（CN数据源）',
    width: 160,
    cell: (record) => (isChinese(record) ? formatTendataText(record.customsRegime) : EMPTY),
  },
];
