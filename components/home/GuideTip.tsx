import { OnboardingCoachmark } from '@/components/onboarding/OnboardingCoachmark';
import type { useGuideTip } from './use-guide-tip';

/** Points a newcomer at the course that shows them around. */
export const GuideTip = ({ tip }: { tip: ReturnType<typeof useGuideTip> }) => (
  <OnboardingCoachmark
    visible
    resolveAnchor={() => tip.row.current}
    title="从这里开始你的第一课"
    message="点这张「入门指南」卡片，跟着走一遍，就知道翎学怎么用啦。"
    ctaLabel="开始学习"
    onDismiss={tip.hide}
    onPressTarget={tip.start}
  />
);
export default GuideTip;
