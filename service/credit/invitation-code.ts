/** An invitation code of six letters and digits, derived from the user id. */
export function invitationCodeOf(user_id: string): string {
  let mixed = 7;
  for (const sign of user_id) mixed = (mixed * 31 + sign.charCodeAt(0)) % 36 ** 6;
  return mixed.toString(36).toUpperCase().padStart(6, 'L');
}
