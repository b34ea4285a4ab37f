export { parseLocaleNumber } from '../../shared/parseNumber'
