/*
 * Makes the square marks that rows and cards begin with, each framed by FolderStyleIconWrap.
 * FormatMark draws a format's icon on a tint of the format's colour; HomeSourceMaterialLeadingMark
 * chooses between that and an untinted picture of the content. HomeLearningLeadingMark looks up
 * the item's kind in MARKS and draws what it finds.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Icon, Picture } from '@/components/ui';
import { getFormatColor, resolvedFormatKey } from '@/lib/library/formats';
import { fileListIconUsesRasterOrAsset, RecentFileFormatIcon, usePreview } from './RecentFileFormatIcon';

/** The square that a row begins with, tinted in the colour of what it holds. */
export const FolderStyleIconWrap = ({ color, children }: { color?: string; children: ReactNode }) => (
  <View style={[styles.square, color ? { backgroundColor: `${color}20` } : null]}>{children}</View>
);

type MarkProps = { format: string; previewUri?: string | null };

/**
 * Serves folders and quizzes as well as files: colour and icon both follow from the one format
 * key.
 */
export const FormatMark = ({ format, previewUri }: MarkProps) => (
  <FolderStyleIconWrap color={getFormatColor(format)}>
    <RecentFileFormatIcon format={format} size={26} {...usePreview(previewUri)} />
  </FolderStyleIconWrap>
);

export const HomeCourseListLeadIcon = () => (
  <FolderStyleIconWrap color={getFormatColor('course')}>
    <Icon name="book-outline" size={26} color={getFormatColor('course')} />
  </FolderStyleIconWrap>
);
export const HomeQuizListLeadIcon = () => <FormatMark format="quiz" />;

type ContentProps = { content_format?: string | null; previewUri?: string | null };

/** The mark of a content. A PDF never shows its own picture, so that a list tells it at a glance. */
export function HomeSourceMaterialLeadingMark({ content_format, previewUri }: ContentProps) {
  // Weighs the declared format together with the preview's address, which is handed over as
  // file_url.
  const format = resolvedFormatKey({ content_format, file_url: previewUri });
  // Called before the early return below, since a hook must run on each render whatever the format
  // turns out to be.
  const preview = usePreview(previewUri);
  // previewUri is held back from FormatMark here, so the plain icon stays plain even when a
  // preview exists.
  if (format === 'pdf' || !fileListIconUsesRasterOrAsset(format, preview.previewUri))
    return <FormatMark format={format} />;
  // No colour is given, so nothing tints the ground behind the picture, which is drawn at 30
  // rather than 26.
  return (
    <FolderStyleIconWrap>
      <RecentFileFormatIcon format={format} size={30} {...preview} />
    </FolderStyleIconWrap>
  );
}

/**
 * The wrap appends 20 to the colour as two hex digits of alpha: #16a34a becomes #16a34a20, about
 * an eighth opaque. That works only for colours written with six hex digits.
 */
export const ChannelMark = () => (
  <FolderStyleIconWrap color="#16a34a">
    <Text style={styles.channel}>#</Text>
  </FolderStyleIconWrap>
);

const PlanMark = () => (
  <FolderStyleIconWrap color="#7c3aed">
    <Text style={styles.plan}>📅</Text>
  </FolderStyleIconWrap>
);

const FolderMark = () => (
  <FolderStyleIconWrap>
    <Picture source={require('@/assets/images/files/folder.png')} size={30} />
  </FolderStyleIconWrap>
);

type Item = {
  kind: string;
  fileFormat?: string | null;
  previewUri?: string | null;
  thumbnailUrl?: string | null;
};

/**
 * A kind that isn't listed gives null, so its row begins without a mark instead of failing.
 */
const MARKS: Record<string, (item: Item) => ReactNode> = {
  study: () => <HomeCourseListLeadIcon />,
  brush: () => <HomeQuizListLeadIcon />,
  material: (item) => (
    <HomeSourceMaterialLeadingMark content_format={item.fileFormat} previewUri={item.previewUri} />
  ),
  // Takes its picture from thumbnailUrl, where a material takes it from previewUri.
  created: (item) => (
    <HomeSourceMaterialLeadingMark content_format={item.fileFormat} previewUri={item.thumbnailUrl} />
  ),
  channel: () => <ChannelMark />,
  plan_board: () => <PlanMark />,
  folder: () => <FolderMark />,
};

/** The mark of whatever stands in the learning feed. */
export const HomeLearningLeadingMark = ({ item }: { item: Item }) => MARKS[item.kind]?.(item) ?? null;

/**
 * 42 is also the width of the mark's column in FolderRow; change the two together.
 */
const styles = StyleSheet.create({
  square: { width: 42, height: 42, borderRadius: 8, alignItems: 'center', justifyContent: 'center' },
  channel: { fontSize: 26, lineHeight: 28, fontWeight: '800', color: '#16a34a' },
  plan: { fontSize: 22, lineHeight: 28 },
});
