import { OnboardingCoachmark } from '@/components/onboarding/OnboardingCoachmark';
import type { useFirstLessonTip } from '@/lib/courses/use-first-lesson-tip';

type Props = { tip: ReturnType<typeof useFirstLessonTip>; onStart: () => void };

/** Shows a newcomer where their first course begins. */
export const FirstLessonTip = ({ tip, onStart }: Props) => (
  <OnboardingCoachmark
    visible={tip.isShown}
    resolveAnchor={tip.resolveAnchor}
    anchorLayoutRevision={tip.revision}
    title="点这一节开始学习"
    message="这是课程的第一节，点击进入即可开始学习；学完后下一节会自动解锁。"
    ctaLabel="进入第一节"
    onDismiss={tip.hide}
    onPressTarget={() => {
      tip.hide();
      onStart();
    }}
  />
);
