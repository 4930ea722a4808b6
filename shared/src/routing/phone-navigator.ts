/** The screen stack of a phone app. Web pages navigate by address instead. */
export interface PhoneNavigator {
  navigate(screen: string): void;
  reset(state: { index: number; routes: { name: string }[] }): void;
  goBack(): void;
}
