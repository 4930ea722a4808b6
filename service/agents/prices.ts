/** Price of a found company. */
export const POINTS_PER_COMPANY = { withoutContacts: 20, withContacts: 50 };

export const priceOf = ({ key_contact }: { key_contact: readonly unknown[] }): number =>
  key_contact.length ? POINTS_PER_COMPANY.withContacts : POINTS_PER_COMPANY.withoutContacts;
