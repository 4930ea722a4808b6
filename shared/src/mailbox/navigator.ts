/** Navigation between the mail screens. In `EmailPage`, the open mail is beside the list and needs none. */
export interface MailNavigator {
  open(screen: 'EmailDetail' | 'EmailManagement'): void;
  back(): void;
}
