import { useState } from 'react';
import type { GalleryEntry } from '@/design/gallery-entry';
import { CARD_RECOGNITION_PLACEHOLDER_NAME, type BackgroundCheckRecord } from '../types';
import { CompanyRecordFilters } from './CompanyRecordFilters';
import { CompanyRecordList } from './CompanyRecordList';
import { EMPTY_COMPANY_RECORD_FILTER, type CompanyRecordFilter } from './filter';

const ago = (seconds: number) => new Date(Date.now() - seconds * 1000).toISOString();
const record = (id: number, fields: Partial<BackgroundCheckRecord>): BackgroundCheckRecord => ({
  record_id: id,
  origin: 'task',
  task_id: 7,
  seq: id,
  task_status: 'running',
  status: 'succeeded',
  source: 'info',
  company_name: 'Nordwind Leuchten GmbH',
  domain: 'nordwind-leuchten.example',
  chat_id: 12,
  created_at: ago(3600),
  ...fields,
});
const RECORDS = [
  {
    task_status: 'recognizing',
    status: 'pending',
    source: 'card',
    company_name: CARD_RECOGNITION_PLACEHOLDER_NAME,
  },
  { task_status: 'awaiting_confirm', status: 'pending', source: 'card', company_name: 'Casa Brillante S.L.' },
  { status: 'running', started_at: ago(30), prospect_company_basic_id: 4, source: 'prospect' },
  { status: 'pending', company_name: 'Maple & Hearth Ltd.', domain: null },
  { report_key: 'report-1', prospect_company_basic_id: 4 },
  { company_name: 'Eine wirklich sehr lange Firmenbezeichnung für Beleuchtung und Wohnkultur GmbH & Co. KG' },
  { status: 'failed', source: 'sheet', company_name: '宁波海天进出口有限公司' },
  { status: 'skipped', chat_id: null },
  { origin: 'chat', task_id: null, source: 'file', report_key: 'report-2' },
  { status: 'archived', chat_id: null, origin: 'chat' },
] satisfies Partial<BackgroundCheckRecord>[];

const nothing = () => undefined;
const show = (width?: number) => (
  <div style={{ width }}>
    <CompanyRecordList
      records={RECORDS.map((fields, index) => record(index + 1, fields))}
      onOpenReport={nothing}
      onOpenProspect={nothing}
      onOpenChat={nothing}
      onConfirmTask={nothing}
      onCheckAgain={nothing}
      onDeleteRecord={nothing}
      onChanged={nothing}
    />
  </div>
);

function Filters() {
  const [value, setValue] = useState<CompanyRecordFilter>({ ...EMPTY_COMPANY_RECORD_FILTER, source: 'card' });
  return <CompanyRecordFilters value={value} onChange={setValue} />;
}

export default {
  title: '背调记录',
  wide: true,
  states: { 宽: show(860), 窄: show(560), 手机: show(358), 筛选: Filters },
} satisfies GalleryEntry;
