/*
 * Draws a read-only preview of a content that somebody shared. Documents and unclassified files
 * become one long text with links at its foot; each other kind has a small component, picked from
 * a table and placed under the title in a scrolling page. Addresses pass through webAddress before
 * they are opened or shown as a picture, and where none comes back the link is left out or does
 * nothing.
 */
import type { ComponentType } from 'react';
import { Image, ScrollView, StyleSheet, View } from 'react-native';
import { Card, type IconName, ListRow, LongText, ThemedText } from '@/components/ui';
import type { SharedContentPreview } from '@/lib/api/library';
import { formatOf } from '@/lib/library/formats';
import { openOutside } from '@/lib/navigation';
import { usePictureSize } from '@/lib/picture-size';
import { usePalette } from '@/lib/theme/use-theme';
import { webAddress } from '@/lib/web-address';

type Kind = SharedContentPreview['kind'];
/**
 * Leaves out the two kinds that are drawn as long text, and must cover each of the rest: a new
 * kind won't compile without an entry.
 */
const TASTES: Record<Exclude<Kind, 'document' | 'other'>, ComponentType<SharedContentPreview>> = {
  flashcard: FlashcardReadOnly,
  cloze: ClozeReadOnly,
  quiz: QuizShellReadOnly,
  video: ({ content }) => <MediaHint label="视频" url={content.file_url} />,
  media: MediaReadOnly,
};

/** What others see of a content: the taste that a shared folder gives before it is claimed, or a file handed on. */
export function SharedContent(preview: SharedContentPreview) {
  const { kind } = preview;
  // These two return early because LongText brings its own page, with head and foot, instead of
  // sitting in the ScrollView below. The check also narrows kind to the keys of the table.
  if (kind === 'document' || kind === 'other') return <DocumentReadOnly {...preview} />;
  // The data comes from a server, so a kind unknown to the table is possible at run time; then the
  // title stands alone.
  const Taste = TASTES[kind];
  return (
    <ScrollView contentContainerStyle={[styles.page, styles.parts]}>
      <Title {...preview} />
      {Taste ? <Taste {...preview} /> : null}
    </ScrollView>
  );
}

const Title = ({ content }: SharedContentPreview) => <ThemedText type="title">{content.title}</ThemedText>;

/** Its text may be long, and is the page. */
function DocumentReadOnly(preview: SharedContentPreview) {
  const { content, attachments } = preview;
  const { description, file_url, original_filename } = content;
  // Title, description, file link and attachments go in as head and foot, so they belong to the
  // same page as the text. An attachment without a usable address keeps its row, but a press on it
  // does nothing.
  return (
    <LongText
      isMarkdown={formatOf(content.content_format).holds === 'markdown'}
      variant="comfortable"
      textStyle={styles.text}
      contentContainerStyle={styles.page}
      head={
        <View style={[styles.parts, styles.head]}>
          <Title {...preview} />
          {description ? <ThemedText type="hint">{description}</ThemedText> : null}
        </View>
      }
      foot={
        <View style={styles.parts}>
          <LinkBox icon="open-outline" title={original_filename ?? '打开文件'} url={file_url} />
          {attachments.length ? (
            <>
              <ThemedText type="heading">附件</ThemedText>
              <Card>
                {attachments.map(({ title, url }, place) => (
                  <ListRow
                    // biome-ignore lint/suspicious/noArrayIndexKey: they have nothing else of their own.
                    key={place}
                    title={title || '附件'}
                    divided={place > 0}
                    onPress={opener(url)}
                  />
                ))}
              </Card>
            </>
          ) : null}
        </View>
      }
    >
      {wordsOf(content)}
    </LongText>
  );
}

function wordsOf({ title, text_content, extracted_text }: SharedContentPreview['content']) {
  // Only null or undefined moves on to the next source, so an empty text_content still wins over
  // extracted_text.
  const whole = text_content ?? extracted_text ?? '';
  // Many a text begins with its own title, which already stands above it.
  const heading = `# ${title}\n`;
  // With the title "光合作用", the text "# 光合作用\n\n正文" becomes "正文". The line break in the heading
  // matters: "# 光合作用入门" merely begins alike and is kept whole.
  return whole.startsWith(heading) ? whole.slice(heading.length).trimStart() : whole;
}

/**
 * The cards are listed flat, and groups serve only for the count above them. The total may exceed
 * the cards sent; without one, their number is shown.
 */
function FlashcardReadOnly({ groups, total_count, cards }: SharedContentPreview) {
  return (
    <>
      {groups.length ? (
        <ThemedText type="hint">
          {groups.length} 个分组 · {total_count ?? cards.length} 张卡片
        </ThemedText>
      ) : null}
      {cards.map(({ id, front, back }) => (
        <Card key={id} style={styles.box}>
          <ThemedText style={styles.front}>{front}</ThemedText>
          <Divider />
          <ThemedText style={styles.text}>{back}</ThemedText>
        </Card>
      ))}
    </>
  );
}

/**
 * The answers stand openly under each text, joined by slashes, and the line is left out when there
 * are none.
 */
function ClozeReadOnly({ total_count, items }: SharedContentPreview) {
  return (
    <>
      <ThemedText type="hint">{total_count ?? items.length} 条挖空</ThemedText>
      {items.map(({ id, cloze_text, answers }) => (
        <Card key={id} style={styles.box}>
          <ThemedText style={styles.text}>{cloze_text}</ThemedText>
          {answers.length ? <ThemedText type="hint">参考答案：{answers.join(' / ')}</ThemedText> : null}
        </Card>
      ))}
    </>
  );
}

/** How large a quiz is; its questions come with the folder. */
function QuizShellReadOnly({ question_count, preview_note, groups }: SharedContentPreview) {
  // The loose comparison catches both null and undefined. A quiz with 0 questions still gets its
  // line.
  if (question_count == null) return null;
  return (
    <>
      <ThemedText style={styles.text}>共 {question_count} 道题（试看不展示题目全文）</ThemedText>
      {preview_note ? <ThemedText type="hint">{preview_note}</ThemedText> : null}
      <Card>
        {groups.map((group, place) => (
          <ListRow
            key={group.id}
            title={group.title}
            divided={place > 0}
            right={<ThemedText type="hint">{group.question_count ?? 0} 题</ThemedText>}
          />
        ))}
      </Card>
    </>
  );
}

/**
 * Shows a picture when the format is one and has a web address, and otherwise a hint with a link.
 */
function MediaReadOnly({ content }: SharedContentPreview) {
  const isPicture = formatOf(content.content_format).holds === 'picture';
  // The thumbnail is preferred, and an empty one falls back to the file itself.
  const picture = isPicture ? webAddress(content.thumbnail_url || content.file_url) : null;
  // Hooks must run on each render in the same order, so this is called before the early return,
  // with an empty string when there is no picture.
  const { data: size, error } = usePictureSize(picture ?? '');
  // Few browsers and phones can draw a HEIC.
  if (!picture || error) return <MediaHint label="媒体" url={content.file_url} />;
  // Until the size is known only the minimum height of 220 holds the place. Then the picture's own
  // shape applies: 1200 by 800 gives a ratio of 1.5.
  return (
    <Image
      source={{ uri: picture }}
      resizeMode="contain"
      style={[styles.picture, size && { aspectRatio: size.width / size.height }]}
    />
  );
}

const MediaHint = ({ label, url }: { label: string; url?: string | null }) => (
  <>
    <ThemedText type="hint">{label} · 请在浏览器或系统播放器中打开</ThemedText>
    <LinkBox icon="play-circle-outline" title="打开链接" url={url} />
  </>
);

/** Only pages and files of the web are opened for somebody else's folder. */
function opener(url: string | null | undefined) {
  // Returning undefined instead of a function that does nothing lets callers tell that there is
  // nothing to open, as LinkBox does to hide itself.
  const address = webAddress(url);
  return address ? () => openOutside(address) : undefined;
}

function LinkBox({ icon, title, url }: { icon: IconName; title: string; url?: string | null }) {
  const open = opener(url);
  return open ? (
    <Card>
      <ListRow icon={icon} title={title} onPress={open} />
    </Card>
  ) : null;
}

function Divider() {
  const { border } = usePalette();
  return <View style={[styles.divider, { backgroundColor: border }]} />;
}

const styles = StyleSheet.create({
  page: { padding: 16 },
  parts: { gap: 12 },
  head: { marginBottom: 12 },
  text: { fontSize: 15, lineHeight: 24 },
  front: { fontSize: 15, lineHeight: 22, fontWeight: '700' },
  box: { padding: 14, gap: 10 },
  divider: { height: StyleSheet.hairlineWidth },
  picture: { width: '100%', minHeight: 220 },
});
