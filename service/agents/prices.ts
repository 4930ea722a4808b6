/** Price of a found company. Only contacts with an e-mail address cost more. */
export const POINTS_PER_COMPANY = { withoutContacts: 20, withContacts: 50 };

export const priceOf = ({ key_contact }: { key_contact: readonly { email: string }[] }): number =>
  POINTS_PER_COMPANY[key_contact.some(({ email }) => email) ? 'withContacts' : 'withoutContacts'];
