/*
 * Shows a bottom sheet with the connected account's name and two actions, reloading the folder and
 * disconnecting. Each row passes its press straight to the caller's callback. Nothing here asks
 * for confirmation or hides the sheet after a choice: the caller does so by way of `visible`.
 */
import { StyleSheet, Text } from 'react-native';
import { BottomSheet, Icon, type IconName, Tap } from '@/components/ui';
import { usePalette } from '@/lib/theme/use-theme';

/**
 * Fixed instead of taken from the palette, so it is the same in every theme.
 */
const RED = '#e64545';

type Props = {
  visible: boolean;
  /** The account that is connected. */
  name?: string | null;
  onClose: () => void;
  onReload: () => void;
  onDisconnect: () => void;
};

export function NetdiskMenu({ visible, name, onClose, onReload, onDisconnect }: Props) {
  const { text, mutedIcon } = usePalette();
  return (
    <BottomSheet visible={visible} label="百度网盘" onClose={onClose}>
      {name ? <Text style={[styles.name, { color: mutedIcon }]}>已绑定：{name}</Text> : null}
      <MenuRow icon="refresh" title="刷新当前目录" color={text} onPress={onReload} />
      <MenuRow icon="log-out-outline" title="解绑百度网盘" color={RED} onPress={onDisconnect} />
    </BottomSheet>
  );
}

type RowProps = { icon: IconName; title: string; color: string; onPress: () => void };

/**
 * One colour for both icon and title, so that the disconnecting row is red throughout.
 */
const MenuRow = ({ icon, title, color, onPress }: RowProps) => (
  <Tap onPress={onPress} style={styles.row}>
    <Icon name={icon} size={20} color={color} />
    <Text style={[styles.title, { color }]}>{title}</Text>
  </Tap>
);

const styles = StyleSheet.create({
  name: { paddingHorizontal: 20, paddingVertical: 12, fontSize: 13 },
  row: { minHeight: 50, flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 20 },
  title: { fontSize: 15 },
});
