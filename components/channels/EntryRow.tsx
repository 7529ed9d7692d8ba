/*
 * Draws an entry of an episode as a pressable row. The entry's text decides its sort: if it parses
 * as a digest card it becomes news, which opens its own link, otherwise it is content, whose press
 * goes to the caller. Both end in the same Row, which does the layout and leaves out lines that
 * have no words.
 */
import { StyleSheet, Text, View } from 'react-native';
import { FolderStyleIconWrap, FormatMark } from '@/components/library/LeadingMark';
import { Icon, Tap, ThemedText } from '@/components/ui';
import type { ChannelEntry } from '@/lib/api/channels';
import { splitBody } from '@/lib/channels/announcements';
import { isData, parseDigestCard } from '@/lib/channels/digest-card';
import { inferEntryFmtKey, NOT_OPENED } from '@/lib/channels/entries';
import { getFormatColor, getFormatLabel } from '@/lib/library/formats';
import { openOutside } from '@/lib/navigation';
import { alert } from '@/lib/platform/dialog';
import { usePalette, useTint } from '@/lib/theme/use-theme';

const NEWS = '#dc2626';

type Props = { entry: ChannelEntry; onOpen: () => void };

/** What lies in an episode: a piece of news, or something to learn. */
export function EntryRow({ entry, onOpen }: Props) {
  // News never calls onOpen. It goes straight to the card's link, or tells the reader that there
  // is none.
  const card = parseDigestCard(entry.text_content);
  if (!card) return <ContentEntry entry={entry} onOpen={onOpen} />;
  const { title, one_liner, source_label, link } = card;
  return (
    <Row
      mark={
        <FolderStyleIconWrap color={NEWS}>
          <Icon name="newspaper-outline" size={22} color={NEWS} />
        </FolderStyleIconWrap>
      }
      title={title}
      text={one_liner}
      meta={`${source_label}  ·  ${link ? '点击打开原文 ↗' : '无外链'}`}
      onPress={() => (link ? openOutside(link, NOT_OPENED) : alert('无外链', '该资讯条目没有可跳转的链接'))}
    />
  );
}

function ContentEntry({ entry, onOpen }: Props) {
  const { id, title, description, text_content } = entry;
  // The format is worked out from the entry and drives the mark, label and colour together. For
  // 'other' the label is left empty, so Row shows no meta line.
  const format = inferEntryFmtKey(entry);
  // Words are sought in order: the description, then the digest split from the text, unless isData
  // says that the text is data. An untitled entry with id 12 reads "条目 #12".
  return (
    <Row
      mark={<FormatMark format={format} />}
      title={title || `条目 #${id}`}
      text={description || (isData(text_content) ? '' : splitBody(text_content).digest)}
      meta={format === 'other' ? '' : getFormatLabel(format)}
      color={getFormatColor(format)}
      onPress={onOpen}
    />
  );
}

type RowProps = {
  mark: React.ReactNode;
  title: string;
  text?: string;
  meta: string;
  /**
   * News leaves this out and gets the muted colour for its meta line.
   */
  color?: string;
  onPress: () => void;
};

function Row({ mark, title, text, meta, color, onPress }: RowProps) {
  const { cardBackground, mutedIcon } = usePalette();
  // A hook can't be called conditionally, so mutedIcon stands in when no colour came. The tinted
  // result is used further down only if one did.
  const tint = useTint({ color: color ?? mutedIcon, fill: mutedIcon });
  return (
    <Tap label={title} onPress={onPress} style={[styles.row, { backgroundColor: cardBackground }]}>
      {mark}
      <View style={styles.words}>
        <ThemedText numberOfLines={2} style={styles.title}>
          {title}
        </ThemedText>
        {text ? (
          <ThemedText type="hint" numberOfLines={2}>
            {text}
          </ThemedText>
        ) : null}
        {meta ? (
          <Text numberOfLines={1} style={[styles.meta, { color: color ? tint.color : mutedIcon }]}>
            {meta}
          </Text>
        ) : null}
      </View>
      <Icon name="chevron-forward" size={18} color={mutedIcon} />
    </Tap>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, borderRadius: 14, padding: 12 },
  words: { flex: 1, gap: 3 },
  title: { fontSize: 15, lineHeight: 21, fontWeight: '600' },
  meta: { fontSize: 12 },
});
