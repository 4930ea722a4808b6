/** The text of a points notice. The amount is fixed for each kind of notice; the service does not send it. */
export interface PointsNoticeText {
  preText: string;
  postText: string;
  points: number;
  fishType: 'single' | 'double' | 'triple';
  imagePath: string;
}

const notice = (
  preText: string,
  fishType: PointsNoticeText['fishType'],
  points: number,
  picture: string,
): PointsNoticeText => ({
  preText,
  postText: '小鱼干已到账',
  points,
  fishType,
  imagePath: `credit/${picture}_3x.png`,
});

export const POINTS_NOTICES: Readonly<Partial<Record<string, PointsNoticeText>>> = {
  inviter: notice('成功邀请好友，', 'double', 100, 'free_points_100'),
  free: notice('每日赠送', 'single', 50, 'free_points'),
  subscription: notice('邀请好友开通会员，', 'triple', 400, 'free_points_400'),
  invitee: notice('好友邀请奖励', 'double', 100, 'free_points_100'),
  questionnaire: notice('问卷填写奖励', 'double', 100, 'free_points_100'),
};
