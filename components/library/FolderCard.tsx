/*
 * Draws a folder as a card: title and description at the top, then lines of facts, and at the foot
 * a switch for who may see it. FolderCard takes its data from the caller and loads nothing; a
 * missing description, author or switch simply leaves its part out. The owner's view adds the
 * folder mark and a badge. PublicRow splits the switch between the texts it shows itself and the
 * toggle that gets the rest.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Card, ThemedText } from '@/components/ui';
import type { FolderPublicSwitch } from '@/lib/library/use-public-switch';
import { usePalette } from '@/lib/theme/use-theme';
import { FormatMark } from './LeadingMark';
import { PublicToggle } from './PublicToggle';

export type FolderPreviewSummary = {
  title: string;
  description?: string | null;
  contentsCount: number;
  childrenCount: number;
  /**
   * Undefined and 0 differ: 0 shows the line as 0 次领取, while undefined shows it only when there is
   * a date, and then as 0 too.
   */
  forkCount?: number;
  /**
   * Put into the text as it stands, so it must already be in a form to be read.
   */
  formattedDate?: string | null;
  /** Who shares it. */
  authorName?: string | null;
};

type Props = {
  /**
   * Also cuts the title to two lines; in the shared view the title runs to its full length.
   */
  isOwn: boolean;
  folder: FolderPreviewSummary;
  publicSwitch?: FolderPublicSwitch;
};

/** What a folder is, how much it holds, and who may see it. */
export function FolderCard({ isOwn, folder, publicSwitch }: Props) {
  const { border } = usePalette();
  const { title, description, contentsCount, childrenCount, forkCount, formattedDate, authorName } = folder;
  return (
    <Card style={[styles.card, { borderColor: border }]}>
      <View style={styles.head}>
        {isOwn ? <FormatMark format="folder" /> : null}
        <View style={styles.words}>
          <View style={styles.first}>
            <ThemedText role="heading" numberOfLines={isOwn ? 2 : undefined} style={styles.title}>
              {title}
            </ThemedText>
            {isOwn ? <OwnBadge /> : null}
          </View>
          {description ? <ThemedText type="hint">{description}</ThemedText> : null}
        </View>
      </View>
      <View style={styles.facts}>
        <ThemedText type="hint">
          {contentsCount} 个内容 · {childrenCount} 个子文件夹
        </ThemedText>
        {formattedDate || forkCount !== undefined ? (
          <ThemedText type="hint">
            {formattedDate ? `更新于 ${formattedDate} · ` : ''}
            {forkCount ?? 0} 次领取
          </ThemedText>
        ) : null}
        {authorName ? <ThemedText type="hint">分享者 · {authorName}</ThemedText> : null}
      </View>
      {publicSwitch ? <PublicRow {...publicSwitch} /> : null}
    </Card>
  );
}

function OwnBadge() {
  const { softBackground, accentText } = usePalette();
  return (
    <Text style={[styles.badge, { backgroundColor: softBackground, color: accentText }]}>我的文件夹</Text>
  );
}

/**
 * Takes warning and status out for its own texts. Whatever else the switch holds goes on to
 * PublicToggle, so a field added to FolderPublicSwitch reaches the toggle too.
 */
const PublicRow = ({ warning, status, ...toggle }: FolderPublicSwitch) => (
  <View style={styles.facts}>
    <View style={styles.status}>
      <ThemedText selectable style={styles.statusText}>
        {status}
      </ThemedText>
      <PublicToggle {...toggle} color="#c7d2fe" knob="#6F8DFF" />
    </View>
    {warning ? <Text style={styles.warning}>{warning}</Text> : null}
  </View>
);

/**
 * The badge is a Text with a background, and iOS needs overflow hidden to clip that to its rounded
 * corners. title and statusText take flex 1, which keeps the badge and the toggle at the right
 * edge.
 */
const styles = StyleSheet.create({
  card: { borderWidth: 1, borderRadius: 16, padding: 16, gap: 12 },
  head: { flexDirection: 'row', gap: 12 },
  words: { flex: 1, gap: 4 },
  first: { flexDirection: 'row', alignItems: 'flex-start', gap: 8 },
  title: { flex: 1, fontSize: 18, lineHeight: 24, fontWeight: '700' },
  badge: {
    overflow: 'hidden',
    marginTop: 2,
    borderRadius: 10,
    paddingHorizontal: 8,
    fontSize: 11,
    lineHeight: 20,
    fontWeight: '600',
  },
  facts: { gap: 2 },
  status: { minHeight: 32, flexDirection: 'row', alignItems: 'center', gap: 12 },
  statusText: { flex: 1, fontSize: 13 },
  warning: { fontSize: 12, color: '#b45309' },
});
