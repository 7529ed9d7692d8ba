/*
 * Opens a step in the screen where it is studied. A press first looks up the place, which may take
 * a while, so the row shows a spinner and is busy until then. The step is reported done only after
 * its screen was opened, and only if opening is all it takes.
 */
import { useNavigation } from 'expo-router';
import { Card, Icon, Spinner, Tap } from '@/components/ui';
import { isDoneByOpening, type Lesson, placeOf } from '@/lib/lesson/opening';
import type { Step } from '@/lib/lesson/steps';
import { openPath } from '@/lib/navigation';
import { alert } from '@/lib/platform/dialog';
import { usePalette } from '@/lib/theme/use-theme';
import { useBusy } from '@/lib/use-busy';
import { StepRow, stepName } from './StepRow';

type Props = { step: Step; lesson: Lesson; onDone: (step: Step) => void };

/** One thing to learn, which opens where it is studied. */
export function StepCard({ step, lesson, onDone }: Props) {
  const { mutedIcon } = usePalette();
  const navigation = useNavigation();
  const { busy, run: handleItemPress } = useBusy(
    async () => {
      const place = await placeOf(step, lesson);
      // The person may have left during the lookup. Opening now would pull them away from where
      // they went, so the press is dropped without marking anything.
      if (!navigation.isFocused()) return;
      if (!place) return tellUnsupported(step);
      openPath(place.path, place.params);
      if (isDoneByOpening(step)) onDone(step);
    },
    { failed: '打开失败' },
  );
  return (
    <Card>
      <Tap label={stepName(step)} onPress={handleItemPress} busy={busy}>
        <StepRow
          step={step}
          hint={step.description}
          end={busy ? <Spinner /> : <Icon name="chevron-forward" size={18} color={mutedIcon} />}
        />
      </Tap>
    </Card>
  );
}

/**
 * Two causes, two messages: content of a type that has no screen, or a step with no content id at
 * all.
 */
const tellUnsupported = ({ content_id, item_type }: Step) =>
  alert(
    '暂不支持',
    content_id ? `当前节点内容类型暂不支持打开：${item_type || 'unknown'}` : '该内容暂时没有关联学习内容 ID',
  );
