const EMOJI =
  /^(?=.*[\p{Extended_Pictographic}\p{Regional_Indicator}\u20E3])[\p{Extended_Pictographic}\p{Emoji_Component}]+$/u;

/** WhatsApp and web mail draw emojis as pictures of their own, which are empty elsewhere; the sign stands beside them. */
export const emojisAsSigns = (html: string): string =>
  html.replace(/<img\b[^>]*?\balt=(["'])([^"'<>]+)\1[^>]*>/gi, (picture, _, sign: string) =>
    EMOJI.test(sign) ? sign : picture,
  );
