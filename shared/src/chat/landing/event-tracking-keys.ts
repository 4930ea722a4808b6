import type { ExploreGridEntry } from './explore/records';

/** Names of the tracked events of the start page. */
export const EventTrackingKeys = {
  PRESET_PROMPT_LAYOUT: 'chat.preset_prompt.layout',
  PRESET_PROMPT_REFRESH: 'chat.preset_prompt.refresh',
  PRESET_PROMPT_CLICK: 'chat.preset_prompt.click',
  EXPLORE_CASE_PROMPT_USE: 'chat.explore.case.prompt_use',
  CHAT_ONBOARDING_STEP1_START: 'chat.onboarding.step1.start',
  CHAT_ONBOARDING_STEP5_START: 'chat.onboarding.step5.start',
} as const;

type Kind = ExploreGridEntry['kind'];
export const exploreLayoutKey = (kind: Kind): string => `chat.explore.${kind}.layout`;
export const explorePreviewKey = (kind: Kind): string => `chat.explore.${kind}.preview`;
