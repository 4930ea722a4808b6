import type { ProspectCompany } from '../data/company';

/** The company's name for texts and rows. */
export const nameOfCompany = ({ display_name, domain }: ProspectCompany): string =>
  display_name?.trim() || domain?.trim() || '-';
