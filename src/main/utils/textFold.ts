export { foldText } from '../../shared/textFold'
