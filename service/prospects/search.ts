import { normalizeForSearch } from '@/platform/normalize-for-search';
import type { World } from '../core';
import { countryName } from './markets';
import type { ProspectCompany } from './records';
import { prospectTags } from './seed';

/** All searchable texts of a company, one per line. */
export const searchText = (world: World, company: ProspectCompany): string =>
  normalizeForSearch(
    [
      company.display_name,
      company.domain,
      company.industry,
      company.location,
      company.phone,
      company.country_code,
      countryName(company.country_code),
      ...company.key_words,
      ...world
        .get(prospectTags)
        .filter(({ id, is_deleted }) => !is_deleted && company.tag_ids.includes(id))
        .map(({ name }) => name),
      ...company.key_contact.flatMap(({ name, email }) => [name, email]),
    ].join('\n'),
  );
