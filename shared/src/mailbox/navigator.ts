/** Navigation between the mail screens. */
export interface MailNavigator {
  open(screen: 'EmailDetail' | 'EmailManagement'): void;
  back(): void;
}
