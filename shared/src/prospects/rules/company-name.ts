import type { ProspectCompany } from '../data/company';

/** What a company is called in sentences and rows. */
export const nameOfCompany = ({ display_name, domain }: ProspectCompany): string =>
  display_name?.trim() || domain?.trim() || '-';
