import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';

export interface PublicDocument {
  /** The service's name for the text. */
  key: string;
  heading: string;
  /** Where its back button leads; else one step back, or to the sign-in if there is none. */
  back?: 'sign-in' | 'phone-about';
}

/** The texts by the route that shows them. The service and its links spell "aggrement" so. */
export const DOCUMENTS: Readonly<Record<string, PublicDocument>> = {
  [ROUTES.TERMS]: { key: 'TERMS', heading: '用户协议', back: 'sign-in' },
  [ROUTES.PRIVACY]: { key: 'PRIVACY', heading: '隐私政策' },
  [ROUTES.ALGO]: { key: 'ALGO', heading: '算法备案公示说明' },
  [ROUTES.PAID_AGGREMENT]: { key: 'PAID_AGGREMENT', heading: '付费协议' },
  [ROUTES.COMPLAINT_GUIDELINES]: {
    key: 'COMPLAINT_GUIDELINES',
    heading: '投诉指引',
    back: 'phone-about',
  },
};
