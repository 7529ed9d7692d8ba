export { Button } from './Button';
export { Card } from './Card';
export { Chip, ChipRow, type Option, Segments } from './ChipRow';
export { Column } from './Column';
export { CountBadge } from './CountBadge';
export { CutTitle } from './CutTitle';
export { FailureLine } from './FailureLine';
export { Fields } from './Fields';
export { Figure } from './Figure';
export { FloatingButton } from './FloatingButton';
export { FoldableText } from './FoldableText';
export { DetailScreenHeader, HeaderButton, TabScreenHeader } from './headers';
export { Icon, type IconName } from './Icon';
export { IconButton } from './IconButton';
export { ListFoot } from './ListFoot';
export { ListRow } from './ListRow';
export { Loaded } from './Loaded';
export { LongText } from './LongText';
export { later } from './later';
export { type BlockLongPress, MarkdownText } from './MarkdownText';
export { MenuSheet } from './MenuSheet';
export { Missing } from './Missing';
export { NumberField } from './NumberField';
export { Arriving, BottomSheet, CenterCard, Overlay } from './overlays';
export { Picture } from './Picture';
export { Pill } from './Pill';
export { PlaceBadge } from './PlaceBadge';
export { usePullToRefresh } from './pull-to-refresh';
export { RemoveButton } from './RemoveButton';
export { Scheme } from './Scheme';
export { Screen } from './Screen';
export { SearchField } from './SearchField';
export { Settled } from './Settled';
export { SignedIn } from './SignedIn';
export { SlowNotice } from './SlowNotice';
export {
  getKeyboardAvoidingBehavior,
  SmartKeyboardAvoidingView,
  useLowerEdge,
} from './SmartKeyboardAvoidingView';
export { Spinner } from './Spinner';
export { getSafeTopPadding, useSafeAreaInsets } from './safe-area';
export { CardSkeleton, ListRowSkeleton, WidgetGridSkeleton } from './skeletons';
export {
  type EmptyProps,
  EmptyState,
  ErrorBanner,
  ErrorBannerDarkColors,
  GuestLoginBanner,
  ThemedErrorBanner,
} from './states';
export { TabErrorBoundary } from './TabErrorBoundary';
export { TabRow } from './TabRow';
export { TabScreen } from './TabScreen';
export { Tap } from './Tap';
export { TextField } from './TextField';
export { NOTHING_YET, ThemedText, ThemedView } from './Themed';
export { Toggle } from './Toggle';
export { WaitingCards } from './WaitingCards';
export { useScreenSize, Zoom } from './Zoom';
