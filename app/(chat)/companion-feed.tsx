export { CompanionFeedPage as default } from '@/components/chat/CompanionFeedPage';
