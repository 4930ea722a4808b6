import type { AgentRecord } from '../../agents/records';
import { recordOrEmpty } from '../../core';
import { countryName, findMarkets } from '../../prospects/markets';
import type { ProspectCompany } from '../../prospects/records';

/** Tests whether a company lies in a country that the assistant's target profile names. */
export function targetProfileOf({ prompt_slots }: Pick<AgentRecord, 'prompt_slots'>) {
  const { target_profile_description, targeting } = recordOrEmpty(prompt_slots['prospect']);
  const text = typeof target_profile_description === 'string' ? target_profile_description : '';
  const { countries } = recordOrEmpty(targeting);
  const wanted = new Set(findMarkets(text, Infinity).map(({ code }) => code));
  if (Array.isArray(countries)) for (const code of countries) wanted.add(String(code).toUpperCase());
  return ({ country_code }: Pick<ProspectCompany, 'country_code'>): boolean =>
    !country_code || !wanted.size || wanted.has(country_code);
}

/** Why a company fits, from what is known about it. */
export function reasonFor({ country_code, industry, employees, key_contact }: ProspectCompany): string {
  const buyer = key_contact.find(({ email }) => email.includes('@'));
  return [
    [country_code && countryName(country_code), industry].filter(Boolean).join('的') || '有可用的联系邮箱',
    employees && `员工 ${employees} 人`,
    buyer && `可以联系 ${[buyer.name, buyer.title].filter(Boolean).join('，')}`,
  ]
    .filter(Boolean)
    .join('；');
}
