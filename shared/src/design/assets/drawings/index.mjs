// @ts-check
import { demonstration, numbered } from './characters.mjs';
import { fifty, fourHundred, hundred } from './coins.mjs';
import { files, report } from './files.mjs';
import { groupFlow, poolFlow } from './groups.mjs';
import { disc, emblem, logo, message, wordmark } from './marks.mjs';
import { greeting } from './mascot.mjs';
import { ashore } from './ashore.mjs';
import { companyBook, gift } from './news.mjs';
import { notice } from './notice.mjs';
import { developer, group, puff, single } from './outreach.mjs';

/**
 * @typedef {object} Drawing
 * @property {() => string} draw
 * @property {[width: number, height: number]} box the drawing's own coordinates
 * @property {number} width of the finished picture, in pixels
 */

/** @param {() => string} draw @param {number} width @returns {Drawing} */
const square = (draw, width) => ({ draw, box: [100, 100], width });

/** Every picture the client loads by name, below `assets/`. @type {Record<string, Drawing>} */
export const pictures = {
  'vostrel/vostrel_220_3x.png': { draw: greeting, box: [220, 220], width: 660 },
  'vostrel/vostrel_220_2x.png': square(emblem, 192),
  'vostrel/vostrel_logo_2x.png': square(logo, 192),
  'vostrel/vostrel_32_3x.png': square(disc, 108),
  'vostrel/fatVostrel_3x.png': { draw: ashore, box: [500, 440], width: 1000 },
  'navigation/title.png': { draw: wordmark, box: [59, 25], width: 236 },
  'navigation/notification_2_3x.png': { draw: notice, box: [480, 226], width: 1440 },
  'inbox/message_avatar.png': square(message, 192),
  'credit/member_gift_cover.png': { draw: gift, box: [480, 226], width: 960 },
  'credit/knowledge_base_notification.png': { draw: companyBook, box: [480, 226], width: 960 },
  'credit/free_points_3x.png': square(fifty, 168),
  'credit/free_points_100_3x.png': square(hundred, 168),
  'credit/free_points_400_3x.png': square(fourHundred, 168),
  'customer/public_pool_group_flow.png': { draw: groupFlow, box: [602, 380], width: 1204 },
  'customer/agent_pool_flow.png': { draw: poolFlow, box: [424, 219], width: 848 },
  'customer/doc_type_3x.png': square(report, 72),
  ...Object.fromEntries(Object.entries(files).map(([name, draw]) => [`file/${name}.png`, square(draw, 96)])),
  ...Object.fromEntries(
    numbered.map((draw, index) => [
      `outreach/avatars/outreach_avatar_${String(index + 1).padStart(2, '0')}.png`,
      square(draw, 160),
    ]),
  ),
  'outreach/avatars/outreach_avatar_mimi.png': square(demonstration, 160),
  'outreach/three_people.png': { draw: group, box: [150, 60], width: 180 },
  'outreach/woman.png': square(single, 72),
  'outreach/urge-hacker.png': square(developer, 120),
  'outreach/urge-puff.png': square(puff, 72),
};

/** The window's and the installer's icon, by its size. @type {Record<string, Drawing>} */
export const applicationIcons = { 'icon.png': square(logo, 256), 'icon-512.png': square(logo, 512) };
