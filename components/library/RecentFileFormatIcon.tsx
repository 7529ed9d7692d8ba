import { useState } from 'react';
import { Image, type ImageSourcePropType } from 'react-native';
import { Icon, Picture } from '@/components/ui';
import { type Format, formatOf, isRemoteImage } from '@/lib/library/formats';

const PICTURES: Record<NonNullable<Format['picture']>, ImageSourcePropType> = {
  pdf: require('@/assets/images/files/pdf.png'),
  word: require('@/assets/images/files/word.png'),
  markdown: require('@/assets/images/files/markdown.png'),
  text: require('@/assets/images/files/text.png'),
  flashcard: require('@/assets/images/files/flashcard.png'),
  quiz: require('@/assets/images/files/quiz.png'),
};

const address = (format: string, previewUri?: string | null) => {
  const uri = previewUri?.trim() ?? '';
  return isRemoteImage(uri) && formatOf(format).holds === 'picture' ? uri : null;
};

/** Whether the icon is a picture, which can stand without a box around it. */
export const fileListIconUsesRasterOrAsset = (format: string, previewUri?: string | null) =>
  Boolean(address(format, previewUri) ?? formatOf(format).picture);

/** The address of a preview, until it turns out to be none: most phones and browsers can't draw a HEIC. */
export function usePreview(address: string | null | undefined) {
  const [broken, setBroken] = useState<typeof address>(null);
  return { previewUri: address === broken ? null : address, onBroken: () => setBroken(address) };
}

type Props = {
  format: string;
  size: number;
  color?: string;
  previewUri?: string | null;
  onBroken?: () => void;
};

/** What stands for a content: the picture itself, the drawing of its format, or a glyph. */
export function RecentFileFormatIcon({ format, size, color, previewUri, onBroken }: Props) {
  const { picture, glyph, color: own } = formatOf(format);
  const uri = address(format, previewUri);
  if (uri)
    return (
      <Image
        source={{ uri }}
        resizeMode="cover"
        onError={onBroken}
        style={{ width: size, height: size, borderRadius: Math.min(size * 0.22, 8) }}
      />
    );
  if (picture) return <Picture source={PICTURES[picture]} size={size} />;
  return <Icon name={glyph} size={size} color={color ?? own} />;
}
