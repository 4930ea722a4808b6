import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';

export interface PublicDocument {
  /** The key of the text in the service. */
  key: string;
  heading: string;
  /**
   * Where the back button leads, "phone-about" only on phone-wide pages. Otherwise to the previous page, or the sign-in
   * page if there is none.
   */
  back?: 'sign-in' | 'phone-about';
}

/** The documents by route. "aggrement" is the spelling of the service and its links. */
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
