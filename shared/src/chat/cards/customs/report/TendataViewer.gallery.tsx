import type { GalleryEntry } from '@/design/gallery-entry';
import { TendataViewer } from './TendataViewer';

const trade = (id: number) => ({
  id,
  catalog: id > 7 ? 'exports' : 'imports',
  date: `2026-0${(id % 9) + 1}-14`,
  sumOfUsd: 18_400 + id * 1310,
  goodsDesc: ['LED luminaires, recessed, 4000K, with driver, packed in cartons of twelve pieces'],
  hsCode: ['940511'],
  quantity: 1200 + id,
  quantityUnit: 'PCS',
  exporter: 'Ningbo Haiyue Lighting Co., Ltd',
  portOfDeparture: 'Ningbo',
  portOfArrival: 'Hamburg',
});

export default {
  title: '海关企业报告',
  wide: true,
  states: {
    完整: (
      <TendataViewer
        data={{
          updated_at: '2026-03-05T09:07:02',
          basic_info: {
            name: 'Nordwind Handels GmbH',
            businessAddress: 'Hafenstraße 12, Hamburg',
            country: '德国',
            industry: '灯具进口与批发',
            status: '存续',
            incorporationDate: '1998-05-12',
            website: 'https://nordwind.example',
            businessDesc: '面向当地批发商与中小连锁的灯具进口商。',
            contactMethods: [
              { type: 'phone', value: '+49 40 555 0101' },
              { type: 'fax', value: '+49 40 555 0109' },
            ],
            totalImportTrades: 32,
            totalExportTrades: 2,
          },
          contacts: [
            {
              id: 1,
              name: 'Katrin Albers',
              status: 'WHITE',
              positionTag: 'BUYER',
              position: 'Head of Sourcing',
              email: 'katrin.albers@nordwind.example',
              location: 'Hamburg',
            },
            { id: 2, name: 'Jonas Reimann', position: 'Managing Director' },
          ],
          trade_data: Array.from({ length: 10 }, (_, index) => trade(index + 1)),
        }}
      />
    ),
    几乎没有数据: <TendataViewer data={{ query_company_name: 'Hartwell & Finch Ltd' }} />,
    没有数据: <TendataViewer data={null} />,
  },
} satisfies GalleryEntry;
