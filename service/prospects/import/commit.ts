import { accountOf } from '../../account/seed';
import { recallCheck } from '../../background-check/prospect';
import type { World } from '../../core';
import { membersOf } from '../../team/organization';
import { EMPTY_CONTACT, emptyCompany, newCompanyDefaults, type ProspectCompany } from '../records';
import { companies, companiesOf } from '../seed';
import { sameKey, type ImportRow } from './read-companies';

export interface ImportAction {
  row: ImportRow;
  kind: 'create' | 'fill' | 'skip';
  /** The existing company, and the fields that the import adds. */
  company?: ProspectCompany;
  additions?: Partial<ProspectCompany>;
}

const TEXTS =
  'display_name domain website_url prospect_type country_code industry employees location phone description facebook linkedin instagram whatsapp'.split(
    ' ',
  ) as (keyof ImportRow)[];
/** Placeholders that count as empty. */
const isEmpty = (value: unknown) =>
  !value || value === '-' || value === 'unreachable' || (Array.isArray(value) && value.every(isEmpty));

const peopleOf = (world: World, { key_contacts = [] }: ImportRow) =>
  key_contacts.map(({ name = '', title = '', email = '', phone = null }) => ({
    ...EMPTY_CONTACT,
    contact_uid: `u${world.nextId('contact')}`,
    name,
    title,
    email,
    phone,
    phone_raw: phone ?? '',
  }));

/** Converts a row to company fields. */
const fieldsOf = (world: World, row: ImportRow): Partial<ProspectCompany> => ({
  ...Object.fromEntries(TEXTS.flatMap((name) => (row[name] ? [[name, row[name]]] : []))),
  ...(row.email_addresses && { email_addresses: row.email_addresses }),
  ...(row.key_words && { key_words: row.key_words }),
  ...(row.key_contacts && { key_contact: peopleOf(world, row) }),
});

/** Companies of colleagues in the same organisation; these are not imported again. */
function colleaguesKeys(world: World, user_id: string): Set<string> {
  const me = accountOf(world, user_id);
  const active = membersOf(world, me.org_id ?? 0).filter(({ org_status }) => org_status === 'active');
  const colleagues = active.includes(me) ? active.filter((one) => one !== me) : [];
  return new Set(colleagues.flatMap((one) => companiesOf(world, one.user_id)).map(sameKey));
}

/** Determines for each row whether it creates, completes or skips a company. */
export function planImport(world: World, user_id: string, rows: readonly ImportRow[]): ImportAction[] {
  const mine = companiesOf(world, user_id);
  const existing = new Map([
    ...mine.map((company): [string, ProspectCompany] => [company.display_name.trim().toLowerCase(), company]),
    ...mine.map((company): [string, ProspectCompany] => [sameKey(company), company]),
  ]);
  const unavailable = colleaguesKeys(world, user_id);
  return rows.map((row) => {
    const key = sameKey(row);
    const namesake = existing.get((row.display_name ?? '').trim().toLowerCase());
    // Companies of the same name with different domains are different companies.
    const hasOtherDomain = Boolean(row.domain && namesake?.domain);
    const company = existing.get(key) ?? (hasOtherDomain ? undefined : namesake);
    if (!company) {
      const isNew = Boolean(row.display_name) && !unavailable.has(key);
      unavailable.add(key);
      return { row, kind: isNew ? 'create' : 'skip' };
    }
    const additions = Object.fromEntries(
      Object.entries(fieldsOf(world, row)).filter(([name]) =>
        isEmpty(company[name as keyof ProspectCompany]),
      ),
    );
    const wasDeleted = company.deleted_at !== null;
    return { row, company, additions, kind: wasDeleted || Object.keys(additions).length ? 'fill' : 'skip' };
  });
}

function newCompany(world: World, user_id: string, row: ImportRow): ProspectCompany {
  const time = world.time();
  const company = {
    ...emptyCompany(),
    ...newCompanyDefaults(time),
    id: world.nextId('company'),
    user_id,
    website_url: row.domain ?? '',
    ...fieldsOf(world, row),
  };
  recallCheck(world, company);
  return company;
}

export function runImport(world: World, user_id: string, actions: readonly ImportAction[]): void {
  for (const { kind, row, company, additions } of actions) {
    if (kind === 'create') world.get(companies).push(newCompany(world, user_id, row));
    else if (kind === 'fill' && company)
      Object.assign(company, additions, { deleted_at: null, updated_at: world.time() });
  }
}
