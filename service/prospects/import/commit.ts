import { accounts, accountOf } from '../../account/seed';
import type { World } from '../../core/world';
import { NOBODY, untouched, type KeyContact, type ProspectCompany } from '../records';
import { companies, companiesOf } from '../seed';
import { sameKey, type ImportRow } from './recognise';

export interface Deed {
  row: ImportRow;
  kind: 'create' | 'fill' | 'skip';
  /** The company that the user has already, and what it gains. */
  company?: ProspectCompany;
  gains?: Partial<ProspectCompany>;
}

const TEXTS = [
  'display_name',
  'domain',
  'website_url',
  'prospect_type',
  'country_code',
  'industry',
  'employees',
  'location',
  'phone',
  'description',
  'facebook',
  'linkedin',
  'instagram',
  'whatsapp',
] as const;
/** What stands for nothing in a company. */
const isEmpty = (value: unknown) =>
  !value || value === '-' || value === 'unreachable' || (Array.isArray(value) && value.every(isEmpty));

const peopleOf = (world: World, { key_contacts = [] }: ImportRow): KeyContact[] =>
  key_contacts.map(({ name = '', title = '', email = '' }) => ({
    ...NOBODY,
    contact_uid: `u${world.nextId('contact')}`,
    name,
    title,
    email,
  }));

/** All that a row tells, as fields of a company. */
const toldBy = (world: World, row: ImportRow): Partial<ProspectCompany> => ({
  ...Object.fromEntries(TEXTS.flatMap((name) => (row[name] ? [[name, row[name]]] : []))),
  ...(row.email_addresses && { email_addresses: row.email_addresses }),
  ...(row.key_words && { key_words: row.key_words }),
  ...(row.key_contacts && { key_contact: peopleOf(world, row) }),
});

/** Whose companies nobody else of the organisation takes over. */
function colleaguesKeys(world: World, user_id: string): Set<string> {
  const { org_id, org_status } = accountOf(world, user_id);
  const colleagues = world
    .get(accounts)
    .filter(
      (other) =>
        org_id &&
        org_status === 'active' &&
        other.org_id === org_id &&
        other.org_status === 'active' &&
        other.user_id !== user_id,
    );
  return new Set(colleagues.flatMap((other) => companiesOf(world, other.user_id)).map(sameKey));
}

/** What importing these rows would do. */
export function planImport(world: World, user_id: string, rows: readonly ImportRow[]): Deed[] {
  const mine = companiesOf(world, user_id);
  const known = new Map([
    ...mine.map((company): [string, ProspectCompany] => [company.display_name.trim().toLowerCase(), company]),
    ...mine.map((company): [string, ProspectCompany] => [sameKey(company), company]),
  ]);
  const taken = colleaguesKeys(world, user_id);
  return rows.map((row) => {
    const key = sameKey(row);
    const namesake = known.get((row.display_name ?? '').trim().toLowerCase());
    const company = known.get(key) ?? (row.domain && namesake?.domain ? undefined : namesake);
    if (!company) {
      const isNew = Boolean(row.display_name) && !taken.has(key);
      taken.add(key);
      return { row, kind: isNew ? 'create' : 'skip' };
    }
    const gains = Object.fromEntries(
      Object.entries(toldBy(world, row)).filter(([name]) => isEmpty(company[name as keyof ProspectCompany])),
    );
    const isBack = company.deleted_at !== null;
    return { row, company, gains, kind: isBack || Object.keys(gains).length ? 'fill' : 'skip' };
  });
}

function newCompany(world: World, user_id: string, row: ImportRow): ProspectCompany {
  const time = world.time();
  return {
    ...untouched(time),
    id: world.nextId('company'),
    user_id,
    display_name: '',
    domain: '',
    website_url: row.domain ?? '',
    description: '',
    prospect_type: '',
    country_code: '',
    employees: '',
    industry: '',
    location: '',
    phone: '',
    email_addresses: [],
    key_words: [],
    linkedin: null,
    key_contact: [],
    company_empty: false,
    priority: null,
    chat_card_ids: [],
    trade_presence: [],
    ...toldBy(world, row),
  };
}

export function carryOut(world: World, user_id: string, deeds: readonly Deed[]): void {
  for (const { kind, row, company, gains } of deeds) {
    if (kind === 'create') world.get(companies).push(newCompany(world, user_id, row));
    else if (kind === 'fill' && company)
      Object.assign(company, gains, { deleted_at: null, updated_at: world.time() });
  }
}
