/** How a mail screen leads to another one. */
export interface MailNavigator {
  open(screen: 'EmailDetail' | 'EmailManagement'): void;
  back(): void;
}
