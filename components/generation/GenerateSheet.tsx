/*
 * Collects the options for one generation and hands them over as a single object. GenerateSheet is
 * the frame; GenerateForm holds the fields, and actionKey and the source decide which of them
 * show. Typed page numbers are parsed at each render, and the resulting range feeds the slide
 * estimate, the preview and the check on confirming. Confirming runs in a fixed order: check the
 * range, lock against a second press, build the options, track, close, hand over.
 */
import { useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { BottomSheet, Button, ChipRow, Icon, type IconName, TextField, ThemedText } from '@/components/ui';
import {
  charactersOf,
  type GenerateOptions,
  pageOf,
  refusalOf,
  slideCountFor,
  slideCountWithin,
} from '@/lib/generation/options';
import { formatOf } from '@/lib/library/formats';
import { alert } from '@/lib/platform/dialog';
import { usePalette } from '@/lib/theme/use-theme';
import { tracker } from '@/lib/tracking/tracker';
import { ModelPicker } from './ModelPicker';
import { PagePreview, PageRangeFields } from './PageRange';
import { type SlideChoices, SlideOptions } from './SlideOptions';

const CARD_TYPES = [
  { value: 'keypoint', label: '知识点' },
  { value: 'definition', label: '定义' },
  { value: 'qa', label: '问答' },
];
/**
 * Keyed by actionKey; any other action falls back to the general 内容名称.
 */
const NAMES: Record<string, string> = { flashcard: '卡组名称', quiz: '题库名称' };
const LONGEST_NAME = 60;

export type SheetSource = {
  /** One for each page of the source; none where it isn't known by pages. */
  pageImages: string[];
  /** The kind of the document. */
  format?: string;
  /**
   * These fill the page fields when the form opens, unless given is there.
   */
  initialPageStart?: number;
  initialPageEnd?: number;
  /** What is made bears the lesson's title, in place of the document's. */
  isLesson?: boolean;
  /** The source is a lesson's text, which has no pages. */
  useNodeTextSource?: boolean;
  nodeTextCharCount?: number;
};
/**
 * Whatever describes the source is passed through unchanged, so a parent can spread one
 * SheetSource into the sheet.
 */
type Props = SheetSource & {
  visible: boolean;
  /** What is made; "course", "flashcard", "quiz" and "slides" have fields of their own. */
  actionKey: string;
  actionLabel: string;
  /** What was chosen before, where that hasn't begun. */
  given?: GenerateOptions;
  onClose: () => void;
  onConfirm: (options: GenerateOptions) => void;
};

/** Asks what exactly is to be made, before it is begun. */
export function GenerateSheet({ visible, ...form }: Props) {
  // What was chosen goes with the sheet, which draws its content only while it is open.
  return (
    <BottomSheet visible={visible} title={form.actionLabel} onClose={form.onClose}>
      <GenerateForm {...form} />
    </BottomSheet>
  );
}

/**
 * given and the initial pages are read only by the state initialisers below. They count at
 * mounting, and a change while the form is open doesn't reach the fields.
 */
function GenerateForm({
  actionKey,
  pageImages,
  format,
  initialPageStart,
  initialPageEnd,
  isLesson = false,
  useNodeTextSource = false,
  nodeTextCharCount = 0,
  given,
  onClose,
  onConfirm,
}: Omit<Props, 'visible' | 'actionLabel'>) {
  // given wins as a whole: if it has no page_start, the field starts empty even where
  // initialPageStart is 3, since the learner had left it so.
  const [typed, setTyped] = useState(() => {
    const [start, end] = given ? [given.page_start, given.page_end] : [initialPageStart, initialPageEnd];
    return { start: start?.toString() ?? '', end: end?.toString() ?? '' };
  });
  const range = { start: pageOf(typed.start), end: pageOf(typed.end) };
  const isCourse = actionKey === 'course';
  // Page fields don't depend on images alone: a format known to come in pages has them even while
  // pageImages is empty. A course takes the whole document, so it has none.
  const hasPages =
    !isCourse && !useNodeTextSource && (pageImages.length > 0 || Boolean(formatOf(format).inPages));
  // Without pages to choose from, a lesson's own text is taken, also where its course has a document.
  const characters = charactersOf(range, hasPages ? 0 : nodeTextCharCount);
  const [title, setTitle] = useState(given?.title ?? '');
  const [cardType, setCardType] = useState(given?.card_type ?? 'keypoint');
  // undefined means that nothing has been picked yet, null that the server's default was picked.
  // ModelPicker treats the two differently, so they mustn't be merged.
  const [llm, setLlm] = useState(given?.llm);
  // The suggested count is worked out once, from the characters at opening, and gives way to a
  // count chosen before.
  const [slides, setSlides] = useState<SlideChoices>({
    count: given?.slide_count ?? slideCountFor(characters),
    theme: given?.slide_theme ?? 'minimal-light',
    hint: given?.style_hint ?? '',
    freestyle: given?.freestyle ?? false,
  });
  // A ref changes at once, without waiting for a render, so a quick second press already finds it
  // set. It is fresh again when the form is next mounted.
  const wasTaken = useRef(false);

  const isSlides = actionKey === 'slides';
  const isOfCards = actionKey === 'flashcard';
  // A package brings cards of its own, which are taken as they are.
  const isPackage = isOfCards && format === 'apkg';

  function confirm() {
    // This comes before the lock, so that after a refusal the learner can correct the pages and
    // confirm again.
    const refusal = hasPages && refusalOf(range, pageImages.length);
    if (refusal) return alert('提示', refusal);
    if (wasTaken.current) return;
    wasTaken.current = true;
    // Without pages both keys are absent from the options, not merely undefined.
    const pages = hasPages ? { page_start: range.start, page_end: range.end } : {};
    // For other actions this is false, and spreading false adds nothing. A hint of blanks alone is
    // sent as null.
    const looks = isSlides && {
      slide_count: slideCountWithin(slides.count),
      slide_theme: slides.theme,
      style_hint: slides.hint.trim() || null,
      freestyle: slides.freestyle,
    };
    // Both ends belong to the range, so pages 3 to 7 are counted as 7 - 3 + 1 = 5. With either end
    // open, no page figures are tracked.
    tracker.trackGenerate(actionKey, {
      phase: 'submit',
      source: useNodeTextSource ? 'node_text' : 'page_range',
      ...(pages.page_start &&
        pages.page_end && { ...pages, page_count: pages.page_end - pages.page_start + 1 }),
      ...(looks && { slide_count: looks.slide_count, slide_theme: looks.slide_theme }),
      ...(isOfCards && { card_type: cardType }),
    });
    // Closing comes first, so the sheet is told to go before the parent begins its work, however
    // long that takes.
    onClose();
    // actionKey travels with the options so that ActionButtons can offer refused ones again for
    // the same action only. For a course the llm key is left out, as no picker was shown.
    onConfirm({ actionKey, ...pages, card_type: cardType, title, ...(!isCourse && { llm }), ...looks });
  }

  return (
    <>
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.form}>
        <ThemedText type="hint">Quorvel是一款 AI 工具，其生成的内容未必完全正确无误</ThemedText>
        {isCourse ? <Source icon="information-circle-outline" text="课程将基于整份文档生成" /> : null}
        {useNodeTextSource ? (
          <Source
            icon="reader-outline"
            text={`来源：节点文本${nodeTextCharCount > 0 ? `（正文约 ${nodeTextCharCount} 字）` : ''}`}
          />
        ) : null}
        {hasPages ? (
          <PageRangeFields typed={typed} onChange={setTyped} pageCount={pageImages.length} />
        ) : null}
        {isSlides ? <SlideOptions choices={slides} onChange={setSlides} characters={characters} /> : null}
        <View style={styles.field}>
          <TextField
            label={`${NAMES[actionKey] ?? '内容名称'} （可选）`}
            placeholder="不填则使用默认名称"
            most={LONGEST_NAME}
            value={title}
            onChangeText={setTitle}
          />
          <ThemedText type="hint" style={styles.small}>
            留空将使用默认名称：
            {isLesson ? '节点标题' : '文档名'}
            {hasPages && (typed.start || typed.end) ? ' + 页码范围' : ''}
          </ThemedText>
        </View>
        {isOfCards && !isPackage ? (
          <View style={styles.field}>
            <ThemedText type="label">卡片类型</ThemedText>
            <ChipRow options={CARD_TYPES} value={cardType} onChange={setCardType} inset={20} />
          </View>
        ) : null}
        {isCourse || isPackage ? null : (
          <ModelPicker isQuiz={actionKey === 'quiz'} value={llm} onChange={setLlm} />
        )}
        {hasPages && pageImages.length ? <PagePreview range={range} pageImages={pageImages} /> : null}
      </ScrollView>
      <View style={styles.buttons}>
        <Button kind="soft" title="取消" onPress={onClose} style={styles.cancel} />
        <Button title="确认生成" onPress={confirm} style={styles.confirm} />
      </View>
    </>
  );
}

/**
 * A tinted line that tells where the content comes from when there are no pages to choose.
 */
const Source = ({ icon, text }: { icon: IconName; text: string }) => {
  const { primary, softBackground } = usePalette();
  return (
    <View style={[styles.source, { backgroundColor: softBackground }]}>
      <Icon name={icon} size={18} color={primary} />
      <ThemedText style={styles.sourceText}>{text}</ThemedText>
    </View>
  );
};

/**
 * The flex values make the confirming button twice as wide as the cancelling one.
 */
const styles = StyleSheet.create({
  form: { gap: 16, paddingHorizontal: 20, paddingBottom: 12 },
  source: { flexDirection: 'row', alignItems: 'center', gap: 8, padding: 12, borderRadius: 10 },
  sourceText: { flex: 1, fontSize: 14 },
  field: { gap: 8 },
  small: { fontSize: 12 },
  buttons: { flexDirection: 'row', gap: 12, paddingHorizontal: 20, paddingTop: 12 },
  cancel: { flex: 1 },
  confirm: { flex: 2 },
});
