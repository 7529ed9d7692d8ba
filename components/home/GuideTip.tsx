import type { ComponentProps } from 'react';
import { OnboardingCoachmark } from '@/components/onboarding/OnboardingCoachmark';

type Props = Pick<
  ComponentProps<typeof OnboardingCoachmark>,
  'resolveAnchor' | 'onDismiss' | 'onPressTarget'
>;

/** Points a newcomer at the course that shows them around. */
export const GuideTip = (props: Props) => (
  <OnboardingCoachmark
    {...props}
    visible
    title="从这里开始你的第一课"
    message="点这张「入门指南」卡片，跟着走一遍，就知道翎学怎么用啦。"
    ctaLabel="开始学习"
  />
);
export default GuideTip;
