const EMOJI =
  /^(?=.*[\p{Extended_Pictographic}\p{Regional_Indicator}\u20E3])[\p{Extended_Pictographic}\p{Emoji_Component}]+$/u;

/** WhatsApp and web mail draw emojis as pictures of their own, which are empty elsewhere; the sign stands beside them. */
export function emojisAsSigns(body: HTMLElement): void {
  for (const picture of body.querySelectorAll('img'))
    if (EMOJI.test(picture.alt)) picture.replaceWith(picture.alt);
}
