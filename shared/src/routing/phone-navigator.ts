/**
 * The screen stack of the phone application, which renders some pages of this client and passes it as `navigation`. In this
 * client, `navigation` is undefined and the pages navigate by address.
 */
export interface PhoneNavigator {
  navigate(screen: string): void;
  reset(state: { index: number; routes: { name: string }[] }): void;
  goBack(): void;
}
