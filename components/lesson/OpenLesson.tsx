/*
 * Lays out one lesson as a single long scrolling page, with its head, AI card, path and steps
 * above the text. The steps are narrowed by the chosen kind, and if exactly one remains and it is
 * a text with content, it is loaded and printed here instead of listed. Such a text counts as read
 * once enough time has passed and its end was reached, which marks its item completed and reloads
 * the lesson. `StepList` uses the same marking function for steps opened elsewhere. A long press
 * on a block of text opens a popover for that passage.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { EmptyState, Loaded, LongText } from '@/components/ui';
import { type Course, type CourseNode, markNodeItemCompleted } from '@/lib/api/courses';
import { IS_ANDROID_TEMP } from '@/lib/build';
import { relationTo } from '@/lib/courses/relation';
import { isDone } from '@/lib/courses/statuses';
import { hasSource } from '@/lib/generation/from-lesson';
import { ALL_KINDS, isText, kindChoices, normalizeItemTypeKey } from '@/lib/lesson/kinds';
import type { Lesson } from '@/lib/lesson/opening';
import { type Step, stepsOf } from '@/lib/lesson/steps';
import { stripDuplicateLeadingHeading } from '@/lib/lesson/texts';
import { useContentText } from '@/lib/library/content-text';
import { usePerson } from '@/lib/person';
import { useStayed } from '@/lib/use-stayed';
import { BlockActionPopover, type Passage } from './BlockActionPopover';
import { FinishButton } from './FinishButton';
import { LessonHead } from './LessonHead';
import { LessonText } from './LessonText';
import { NodeAiCard } from './NodeAiCard';
import { PathHead } from './PathHead';
import { StepList } from './StepList';

type Props = {
  node: CourseNode;
  course: Course | undefined;
  lesson: Lesson;
  /** Loads the lesson anew. */
  onChanged: () => Promise<unknown>;
};

/** Nobody reads a text in less: so long for a character of it, and never less or more than this in all. */
const READING = { character: 20, least: 2000, most: 30_000 };
/**
 * 50 characters give 1000, which is raised to 2000; 500 give 10000; 2000 give 40000, which is cut
 * to 30000.
 */
const shortestRead = (words: string) =>
  Math.min(Math.max(words.length * READING.character, READING.least), READING.most);

/** A lesson with its steps. A single text is read right here. */
export function OpenLesson({ node, course, lesson, onChanged }: Props) {
  const steps = stepsOf(node);
  const kinds = kindChoices(steps);
  const [wanted, want] = useState(ALL_KINDS);
  // A reload can take away the last step of the chosen kind. Falling back to all kinds then keeps
  // the list from being empty with no chip selected.
  const kind = kinds.some(({ value }) => value === wanted) ? wanted : ALL_KINDS;
  const visible = steps.filter((step) => kind === ALL_KINDS || normalizeItemTypeKey(step) === kind);
  const [first] = visible;
  // The filter counts too: choosing a kind that leaves one text out of three steps shows that text
  // here, while `PathHead` stays so that the choice can be undone.
  const read =
    visible.length === 1 && first?.content_id && isText(normalizeItemTypeKey(first)) ? first : null;
  const text = useContentText(read?.content_id ?? null, lesson.id);
  // Stays empty until the text has arrived, and `useStayed` gets no lesson id as long as it is
  // empty, so loading isn't counted as reading.
  const words = read && text.data ? stripDuplicateLeadingHeading(text.data.text ?? '', node.title) : '';
  // A short text fits the window, where its end shows at once.
  const hasTime = useStayed(shortestRead(words), words && lesson.id);
  const [isAtEnd, reachEnd] = useState(false);
  const [passage, press] = useState<Passage | null>(null);

  // Skips steps without an item of their own and those already done. The lesson is reloaded only
  // after the marking succeeded, so a quiet failure leaves the page as it is.
  async function markOpenedItemCompleted({ itemId, ...step }: Step) {
    if (itemId && !isDone(step) && (await markNodeItemCompleted.quietly({ item_id: itemId }))) onChanged();
  }
  // An effect event sees the latest `read` without being a dependency. The effect below therefore
  // runs when `isRead` flips, not each time the steps are built anew.
  const markRead = useEffectEvent(() => read && markOpenedItemCompleted(read));
  const isRead = hasTime && isAtEnd;
  useEffect(() => {
    if (isRead) markRead();
  }, [isRead]);

  const viewer = usePerson();
  // Falsy until the course is there, so the writing form doesn't show before ownership is known.
  const isOwn = course && relationTo(course, viewer?.id).isOwner;
  // Narrower than `isText` above: other kinds may be read here as text, but just the key 'text' is
  // handed over for editing.
  const reading = read && normalizeItemTypeKey(read) === 'text' ? text.data?.content : undefined;
  // One form with two places: in the head when the owner's lesson has no steps, and at the foot
  // when the text shown can be edited. Saving reloads both the lesson and the text, since either
  // may have changed.
  const writing = (
    <LessonText
      lessonId={lesson.id}
      reading={reading}
      onSaved={() => Promise.all([onChanged(), text.reload()])}
    />
  );

  return (
    <>
      <LongText
        isMarkdown
        baseFontSize={17}
        variant="comfortable"
        onBlockLongPress={(text, frame, touch) => press({ text, frame, touch })}
        onEnd={read && words ? () => reachEnd(true) : undefined}
        contentContainerStyle={styles.page}
        head={
          <View style={styles.head}>
            <LessonHead
              node={node}
              course={course}
              stepCount={steps.length}
              isRead={Boolean(read)}
              onChanged={onChanged}
            />
            {IS_ANDROID_TEMP ? null : <NodeAiCard node={node} onMade={onChanged} />}
            {read && steps.length === 1 ? null : (
              <PathHead {...{ node, steps, kinds, kind, onChanged }} onKind={want} />
            )}
            {read ? (
              <Loaded load={text}>{() => (words.trim() ? null : <EmptyState title="暂无内容" />)}</Loaded>
            ) : (
              <StepList
                steps={visible}
                lesson={lesson}
                hasSource={hasSource(node, course)}
                onDone={markOpenedItemCompleted}
              />
            )}
            {isOwn && !steps.length ? writing : null}
            {node.items?.length ? null : <FinishButton node={node} course={course} onChanged={onChanged} />}
          </View>
        }
        foot={isOwn && reading?.can_edit ? writing : undefined}
      >
        {words}
      </LongText>
      <BlockActionPopover passage={passage} title={node.title} onClose={() => press(null)} />
    </>
  );
}

const styles = StyleSheet.create({ page: { padding: 16 }, head: { gap: 16, marginBottom: 16 } });
