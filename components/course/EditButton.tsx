import { IconButton } from '@/components/ui';
import { usePalette } from '@/lib/theme/use-theme';

/** Leads to what can be done with a part of the outline, which a long press does too. */
export const EditButton = ({ onPress }: { onPress: () => void }) => (
  <IconButton
    icon="create-outline"
    label="编辑节点"
    size={18}
    color={usePalette().accentText}
    onPress={onPress}
  />
);
