/** The sign-in dialog over every business screen; shown while the login gate is open. */
export function LoginModal() {
  return null;
}
