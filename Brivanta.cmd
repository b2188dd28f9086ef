@echo off
rem Starts Brivanta on Windows by a double-click. After a failed start the console stays open, so that the error can be read.
pushd "%~dp0"
if not exist tools\start.mjs goto needsFolder
node -e "const [a, b] = process.versions.node.split('.'); process.exit(a > 20 || (a == 20 && b >= 19) ? 0 : 1)" 2>nul
if not %errorlevel% == 0 goto needsNode
node tools\start.mjs %*
if %errorlevel% == 0 exit /b 0
pause
exit /b 1

:needsNode
echo Brivanta needs Node.js 20.19 or newer. Install it from https://nodejs.org, and start Brivanta again.
echo Brivanta a besoin de Node.js, version 20.19 au minimum. Installez-le depuis https://nodejs.org, puis relancez Brivanta.
pause
exit /b 1

:needsFolder
echo Brivanta can't start inside the ZIP file. Right-click that file, choose "Extract All", and start Brivanta from the new folder.
echo Brivanta ne fonctionne pas dans le fichier ZIP. Faites un clic droit sur ce fichier, choisissez "Extraire tout", puis lancez Brivanta depuis le nouveau dossier.
pause
exit /b 1
