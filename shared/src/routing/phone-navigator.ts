/** The screen stack of a phone app; pages have none and move by their address. */
export interface PhoneNavigator {
  navigate(screen: string): void;
  reset(state: { index: number; routes: { name: string }[] }): void;
  goBack(): void;
}
