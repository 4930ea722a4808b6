import type { World } from '../core';
import type { FileRecord } from '../files/records';
import { inventCustoms } from '../prospects/invent';
import { inventTopic } from '../prospects/topic';
import { tradeOf } from '../trade/trade';

/** A company report from customs and business registers; undefined for files without customs data. */
export function customsReport(world: World, { user_id, meta: { file_name, tendata_id: id } }: FileRecord) {
  if (!id) return undefined;
  const name = file_name.replace(/ 海关数据.*$/, '');
  const time = world.time();
  const { company, market, goods } = inventTopic(name, tradeOf(world, user_id).goods[0], id, user_id, time);
  const records = inventCustoms({ company, market, goods, count: 34, time });
  return {
    query_company_name: name,
    updated_at: time,
    basic_info: {
      name: company.display_name,
      localName: company.display_name,
      businessAddress: company.location,
      country: market.name,
      industry: company.industry,
      status: '存续',
      incorporationDate: `${1984 + (id % 31)}-05-12`,
      website: company.website_url,
      taxNo: `${market.code}${100_000_000 + id * 7919}`,
      europeanVatNo: '',
      businessDesc: `${company.display_name} 从事${company.industry}，客户以当地批发商和中小连锁为主。`,
      contactMethods: [
        { type: 'phone', value: company.phone },
        { type: 'fax', value: company.phone.replace(/\d$/, '9') },
      ],
      totalImportTrades: records.length,
      totalExportTrades: 2,
    },
    contacts: company.key_contact.map((person, index) => ({
      id: person.contact_uid,
      name: person.name,
      status: index ? 'GREY' : 'WHITE',
      positionTag: index ? '' : 'BUYER',
      position: person.title,
      email: person.email,
      location: company.location,
    })),
    trade_data: records.map((record, index) => ({
      ...record,
      catalog: index > 31 ? 'exports' : 'imports',
    })),
  };
}
