// Installs what the project's own scripts need, without starting anything.
import { installBrowser, installPackages } from './prepare.mjs'

installPackages()
installBrowser()
