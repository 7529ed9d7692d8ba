import { Image, StyleSheet, Text, View } from 'react-native';

type Props = { coverImageUrl?: string | null; iconEmoji?: string | null; iconBg?: string | null };

/** The picture of a course, else its emoji, else nothing. */
export function CourseCover({ coverImageUrl, iconEmoji, iconBg }: Props) {
  const [picture, emoji, color] = [coverImageUrl, iconEmoji, iconBg].map((text) => text?.trim());
  if (picture) return <Image source={{ uri: picture }} alt="课程封面" style={styles.picture} />;
  if (!emoji) return null;
  return (
    <View style={[styles.tile, { backgroundColor: color || '#f3f4f6' }]}>
      <Text style={styles.emoji}>{emoji}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  picture: { width: 64, height: 64, borderRadius: 14 },
  tile: { width: 40, height: 40, borderRadius: 10, alignItems: 'center', justifyContent: 'center' },
  emoji: { fontSize: 22 },
});
