/*
 * Shows a deck as a step row that unfolds to a grid of thumbnails. The deck is asked for only once
 * the card is open, then its JSON text is parsed and its slides are drawn as `SlideThumb` tiles.
 * Pressing a tile plays the deck from that slide, and the play button starts at the first. Playing
 * reports the step as done, while unfolding or editing doesn't.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Button, Card, EmptyState, Icon, Loaded, Spinner, Tap } from '@/components/ui';
import { studyApi } from '@/lib/api/study';
import type { Step } from '@/lib/lesson/steps';
import { isAwaited, useLoad } from '@/lib/load';
import { openPath } from '@/lib/navigation';
import { parseSlidesDeckJson, slidesOf } from '@/lib/slides/deck';
import { usePalette } from '@/lib/theme/use-theme';
import { SlideThumb } from './SlideThumb';
import { StepRow, stepName } from './StepRow';

type Props = { step: Step; nodeId: number; onDone: (step: Step) => void };

/** A deck of slides, which unfolds to small pictures of them. */
export function SlidesDeckInlineCard({ step, nodeId, onDone }: Props) {
  const { mutedIcon } = usePalette();
  const [isOpen, setOpen] = useState(false);
  const { title } = step;
  // Zero stands for no content. It is falsy, so it both holds back the load and picks the plain
  // row below.
  const contentId = step.content_id ?? 0;
  // Called before the early return, because hooks have to run in the same order on every render.
  const load = useLoad(
    studyApi.getContent,
    isOpen && contentId && { content_id: contentId, node_id: nodeId },
  );
  // The `isOpen` test keeps a closed card, which has asked for nothing, from showing a spinner.
  const isWaiting = isOpen && isAwaited(load);
  // Runs before anything has loaded too, so the parser gets undefined at first. While there is no
  // deck, `slides` stays falsy and the hint does without a page count.
  const deck = parseSlidesDeckJson(load.data?.text_content);
  const slides = deck && slidesOf(deck);

  // Without content there is nothing to unfold, so the row stands bare, with no press and no
  // chevron.
  if (!contentId)
    return (
      <Card>
        <StepRow step={step} hint="幻灯片内容暂不可用" end={null} />
      </Card>
    );

  // `initialIndex` counts from zero, like the places in the grid. The viewer is opened first and
  // the step reported afterwards.
  function play(initialIndex: number) {
    openPath('/slides-viewer', { contentId, nodeId, initialIndex, title: title || '幻灯片' });
    onDone(step);
  }
  const edit = () => openPath('/slides-edit', { contentId, nodeId, title: title || '编辑幻灯片' });
  // The header spins while the deck loads, and the body waits until that is over, so there aren't
  // two signs of loading at once. An answer without `can_edit` counts as editable; an explicit
  // false hides the edit button. A deck that couldn't be read and one without slides end in the
  // same empty state.
  return (
    <Card>
      <Tap label={stepName(step)} aria-expanded={isOpen} onPress={() => setOpen(!isOpen)}>
        <StepRow
          step={step}
          hint={slides ? `${slides.length} 页幻灯片 · 点击展开缩略图` : '点击展开幻灯片缩略图'}
          end={
            isWaiting ? (
              <Spinner />
            ) : (
              <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={18} color={mutedIcon} />
            )
          }
        />
      </Tap>
      {isOpen && !isWaiting ? (
        <Loaded load={load}>
          {({ can_edit = true }) =>
            deck && slides?.length ? (
              <View style={styles.deck}>
                <View style={styles.buttons}>
                  <Button small kind="soft" icon="play-outline" title="全屏播放" onPress={() => play(0)} />
                  {can_edit ? (
                    <Button small kind="soft" icon="create-outline" title="编辑" onPress={edit} />
                  ) : null}
                </View>
                <View style={styles.grid}>
                  {slides.map((slide, place) => (
                    <SlideThumb
                      // biome-ignore lint/suspicious/noArrayIndexKey: a slide is known by its place.
                      key={place}
                      slide={slide}
                      index={place}
                      theme={deck.theme}
                      onPress={() => play(place)}
                    />
                  ))}
                </View>
              </View>
            ) : (
              <EmptyState icon="easel-outline" title="暂无幻灯片数据" />
            )
          }
        </Loaded>
      ) : null}
    </Card>
  );
}

const styles = StyleSheet.create({
  deck: { gap: 12, paddingHorizontal: 14, paddingBottom: 14 },
  buttons: { flexDirection: 'row', gap: 10 },
  grid: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', rowGap: 10 },
});
